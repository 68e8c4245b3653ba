import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import BoyIcon from '@mui/icons-material/Boy'
import GirlIcon from '@mui/icons-material/Girl'
import type { StudentProfile } from '@/core/portal'
import { ChoiceSheet } from '../choice-sheet'
import { CardList, ListCard } from '../lists'
import { overlaysProvider } from '../overlays'
import { IconTile } from '../pieces'
import { useNotifier } from '../state'
import { looksFemaleGender } from './gender'

interface ChildPickerCardProps {
  childProfiles: readonly StudentProfile[]
  /** Nothing is shown without one. */
  current: StudentProfile | null
  onChoose: (child: StudentProfile) => void
}

/** Tells whose records are shown; a guardian of several children chooses another one here. */
export function ChildPickerCard({ childProfiles, current, onChoose }: ChildPickerCardProps) {
  const overlays = useNotifier(overlaysProvider)
  if (!current) return null
  const hasChoice = childProfiles.length > 1

  const choose = async () => {
    const chosen = await overlays.sheet<string>(
      close => (
        <ChoiceSheet
          title="Pilih Anak"
          choices={childProfiles.map(child => ({
            value: child.siswaId,
            label: child.namaLengkap,
            detail: `NIS: ${child.nis}`,
            icon: <GenderBadge of={child} />,
          }))}
          current={current.siswaId}
          close={close}
        />
      ),
      { label: 'Pilih Anak', width: 560 },
    )
    const child = childProfiles.find(({ siswaId }) => siswaId === chosen)
    if (child) onChoose(child)
  }

  return (
    <CardList>
      <ListCard
        lead={<GenderBadge of={current} />}
        title={current.namaLengkap}
        text={`NIS: ${current.nis} • ${current.relationship}`}
        trailing={hasChoice && <ArrowDropDownIcon titleAccess="Pilih Anak" />}
        onOpen={hasChoice ? choose : undefined}
      />
    </CardList>
  )
}

function GenderBadge({ of }: { of: StudentProfile }) {
  const Icon = looksFemaleGender(of.jenisKelamin) ? GirlIcon : BoyIcon
  return (
    <IconTile size={40}>
      <Icon style={{ fontSize: 36 }} />
    </IconTile>
  )
}
