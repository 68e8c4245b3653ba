import LeftIcon from '@mui/icons-material/ArrowBack'
import DownIcon from '@mui/icons-material/ArrowDownward'
import RightIcon from '@mui/icons-material/ArrowForward'
import UpIcon from '@mui/icons-material/ArrowUpward'
import BlurIcon from '@mui/icons-material/BlurOn'
import BrightIcon from '@mui/icons-material/BrightnessHighOutlined'
import DimIcon from '@mui/icons-material/BrightnessMediumOutlined'
import CentreIcon from '@mui/icons-material/CenterFocusStrong'
import CheckIcon from '@mui/icons-material/CheckCircle'
import FaceIcon from '@mui/icons-material/FaceOutlined'
import HourglassIcon from '@mui/icons-material/HourglassEmpty'
import PeopleIcon from '@mui/icons-material/PeopleOutlined'
import TiltIcon from '@mui/icons-material/ScreenRotationOutlined'
import EyeIcon from '@mui/icons-material/VisibilityOutlined'
import ZoomInIcon from '@mui/icons-material/ZoomIn'
import ZoomOutIcon from '@mui/icons-material/ZoomOut'
import type { ReactNode } from 'react'
import type { FacePoseEvaluation, FacePoseStatus } from '@/core/faces'

const icons: Record<FacePoseStatus, ReactNode> = {
  noFace: <FaceIcon />,
  multipleFaces: <PeopleIcon />,
  eyesClosed: <EyeIcon />,
  tooFar: <ZoomInIcon />,
  tooClose: <ZoomOutIcon />,
  offCenterLeft: <CentreIcon />,
  offCenterRight: <CentreIcon />,
  offCenterUp: <CentreIcon />,
  offCenterDown: <CentreIcon />,
  tiltedClockwise: <TiltIcon />,
  tiltedCounterClockwise: <TiltIcon />,
  pitchDown: <UpIcon />,
  pitchUp: <DownIcon />,
  yawLeft: <RightIcon />,
  yawRight: <LeftIcon />,
  blurry: <BlurIcon />,
  tooDark: <DimIcon />,
  tooBright: <BrightIcon />,
  perfect: <CheckIcon />,
}

export const iconOf = ({ status }: FacePoseEvaluation, isCapturing: boolean) =>
  isCapturing ? <HourglassIcon /> : icons[status]
