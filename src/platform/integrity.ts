export interface DeviceIntegrity {
  /** A browser cannot tell, and answers false. */
  isFlagged(): Promise<boolean>
}

export function browserIntegrity(): DeviceIntegrity {
  return { isFlagged: async () => false }
}

export function scriptedIntegrity(flagged = false) {
  return { isFlagged: async () => flagged }
}
