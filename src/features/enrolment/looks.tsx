import AddPhotoIcon from '@mui/icons-material/AddAPhotoOutlined'
import FaceIcon from '@mui/icons-material/FaceOutlined'
import SparklingFaceIcon from '@mui/icons-material/FaceRetouchingNaturalOutlined'
import NoAccountIcon from '@mui/icons-material/NoAccountsOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import CameraIcon from '@mui/icons-material/PhotoCameraOutlined'
import VerifiedIcon from '@mui/icons-material/Verified'

const [green, blue, amber, red, grey] = ['#15803d', '#2563eb', '#b45309', '#dc2626', '#64748b']

/** How a student's tile shows the number of filled slots. */
export const badges = [
  { text: 'Belum', icon: <NoAccountIcon />, colour: grey, avatar: <PersonIcon /> },
  { text: '1/3 Foto', icon: <CameraIcon />, colour: amber, avatar: <FaceIcon /> },
  { text: '2/3 Foto', icon: <AddPhotoIcon />, colour: blue, avatar: <FaceIcon /> },
  { text: '3/3 Siap', icon: <VerifiedIcon />, colour: green, avatar: <SparklingFaceIcon /> },
] as const

export const chipColours = {
  all: undefined,
  zeroPhoto: red,
  onePhoto: amber,
  twoPhoto: blue,
  threePhoto: green,
}
