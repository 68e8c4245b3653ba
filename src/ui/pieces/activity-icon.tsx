import EventNoteIcon from '@mui/icons-material/EventNoteOutlined'
import FitnessCenterIcon from '@mui/icons-material/FitnessCenterOutlined'
import MenuBookIcon from '@mui/icons-material/MenuBookOutlined'
import MosqueIcon from '@mui/icons-material/MosqueOutlined'
import RepeatIcon from '@mui/icons-material/RepeatOutlined'

export function activityIcon(kategori: string, isShalat: boolean) {
  const names = kategori.toLowerCase()
  if (isShalat || /shalat|ubudiyah|subuh|maghrib/.test(names)) return <MosqueIcon />
  if (/mengaji|taklim|qur/.test(names)) return <MenuBookIcon />
  if (names.includes('olahraga')) return <FitnessCenterIcon />
  return names.includes('rutin') ? <RepeatIcon /> : <EventNoteIcon />
}
