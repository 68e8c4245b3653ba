import AccountBalanceWalletOutlined from '@mui/icons-material/AccountBalanceWalletOutlined'
import BusinessCenterOutlined from '@mui/icons-material/BusinessCenterOutlined'
import DoorFrontOutlined from '@mui/icons-material/DoorFrontOutlined'
import EmojiEventsOutlined from '@mui/icons-material/EmojiEventsOutlined'
import EventAvailableOutlined from '@mui/icons-material/EventAvailableOutlined'
import FavoriteBorder from '@mui/icons-material/FavoriteBorder'
import GppMaybeOutlined from '@mui/icons-material/GppMaybeOutlined'
import HouseOutlined from '@mui/icons-material/HouseOutlined'
import PersonOutlined from '@mui/icons-material/PersonOutlined'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import SchoolOutlined from '@mui/icons-material/SchoolOutlined'
import WaterDropOutlined from '@mui/icons-material/WaterDropOutlined'
import type { ReactNode } from 'react'
import type { BagianPortal } from '@/core/portal'

export const portalIcons: Readonly<Record<BagianPortal, ReactNode>> = {
  pribadi: <PersonOutlined />,
  kesehatan: <FavoriteBorder />,
  haid: <WaterDropOutlined />,
  izinKeluar: <DoorFrontOutlined />,
  izinPulang: <HouseOutlined />,
  tugas: <BusinessCenterOutlined />,
  prestasi: <EmojiEventsOutlined />,
  absensi: <EventAvailableOutlined />,
  tabungan: <AccountBalanceWalletOutlined />,
  tagihan: <ReceiptLongOutlined />,
  beasiswa: <SchoolOutlined />,
  pelanggaran: <GppMaybeOutlined />,
}
