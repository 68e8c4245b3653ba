import Button from '@mui/material/Button'
import { type ReactNode, useState } from 'react'
import type { Container } from '@/core/state'
import { useContainer } from '../state'

interface EvidenceButtonProps {
  icon: ReactNode
  label: string
  show: (container: Container) => void | Promise<void>
}

/** The photos may still have to be fetched; a second tap must not fetch them twice. */
export function EvidenceButton({ icon, label, show }: EvidenceButtonProps) {
  const container = useContainer()
  const [isLoading, setLoading] = useState(false)
  const open = async () => {
    setLoading(true)
    await show(container)
    setLoading(false)
  }
  return (
    <Button
      variant="outlined"
      size="small"
      startIcon={icon}
      loading={isLoading}
      loadingPosition="start"
      onClick={open}
    >
      {label}
    </Button>
  )
}
