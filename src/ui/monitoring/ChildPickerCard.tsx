import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import BoyIcon from '@mui/icons-material/Boy'
import GirlIcon from '@mui/icons-material/Girl'
import { SELF, type StudentProfile } from '@/core/portal'
import { roleKeyOf } from '@/core/session/role-names'
import { sessionScopeProvider } from '@/core/session/scope'
import { ChoiceSheet } from '../choice-sheet'
import { CardList, ListCard } from '../lists'
import { overlaysProvider } from '../overlays'
import { IconTile } from '../pieces'
import { useNotifier, usePart } from '../state'
import { isStudentRoleName } from './audience'
import { looksFemaleGender } from './gender'

interface ChildPickerCardProps {
  childProfiles: readonly StudentProfile[]
  /** Nothing is shown without one. */
  current: StudentProfile | null
  onChoose: (child: StudentProfile) => void
  /** The title of the sheet with the children. */
  title?: string
  /** Below the name of the current one. */
  text?: string
  isFemale?: (gender: string) => boolean
}

/** Tells whose records are shown; a guardian of several children chooses another one here. */
export function ChildPickerCard(props: ChildPickerCardProps) {
  const { childProfiles, current, onChoose, title = 'Pilih Anak', isFemale = looksFemaleGender } = props
  const overlays = useNotifier(overlaysProvider)
  const isStudent = usePart(sessionScopeProvider, ({ role }) => isStudentRoleName(roleKeyOf(role ?? '')))
  if (!current) return null
  const relationship = current.relationship === SELF && !isStudent ? null : current.relationship
  const { text = [`NIS: ${current.nis}`, relationship].filter(Boolean).join(' • ') } = props
  const hasChoice = childProfiles.length > 1
  const badgeOf = ({ jenisKelamin }: StudentProfile) => <GenderBadge isFemale={isFemale(jenisKelamin)} />

  const choose = async () => {
    const chosen = await overlays.sheet<string>(
      close => (
        <ChoiceSheet
          title={title}
          choices={childProfiles.map(child => ({
            value: child.siswaId,
            label: child.namaLengkap,
            detail: `NIS: ${child.nis}`,
            icon: badgeOf(child),
          }))}
          current={current.siswaId}
          close={close}
        />
      ),
      { label: title, width: 560 },
    )
    const child = childProfiles.find(({ siswaId }) => siswaId === chosen)
    if (child) onChoose(child)
  }

  return (
    <CardList>
      <ListCard
        lead={badgeOf(current)}
        title={current.namaLengkap}
        text={text}
        trailing={hasChoice && <ArrowDropDownIcon titleAccess={title} />}
        onOpen={hasChoice ? choose : undefined}
      />
    </CardList>
  )
}

function GenderBadge({ isFemale }: { isFemale: boolean }) {
  const Icon = isFemale ? GirlIcon : BoyIcon
  return (
    <IconTile size={40}>
      <Icon style={{ fontSize: 36 }} />
    </IconTile>
  )
}
