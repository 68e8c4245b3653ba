import type { Host } from '@/platform/host'

/** Keeps what is typed on screens with passwords out of screenshots, where a host can. */
export class SecureScreen {
  #holders = 0

  constructor(private readonly host: Pick<Host, 'invoke'>) {}

  /** One such page may lie on top of another: closing the upper one leaves the lower one protected. */
  async enableSecureScreen(): Promise<void> {
    this.#holders += 1
    if (this.#holders === 1) await this.#tell('enableSecureScreen')
  }

  async disableSecureScreen(): Promise<void> {
    if (this.#holders === 0) return
    this.#holders -= 1
    if (this.#holders === 0) await this.#tell('disableSecureScreen')
  }

  async #tell(method: string): Promise<void> {
    await this.host.invoke('com.example.ordana_mobile/security', method).catch(() => {})
  }
}
