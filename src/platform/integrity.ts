export interface DeviceIntegrity {
  /** Whether the device is unsafe to use. A browser cannot tell, and answers false. */
  isFlagged(): Promise<boolean>
}

export function browserIntegrity(): DeviceIntegrity {
  return { isFlagged: async () => false }
}

export function scriptedIntegrity(flagged = false) {
  return { isFlagged: async () => flagged }
}
