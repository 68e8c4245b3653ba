export interface Links {
  /** Opens an https, tel, mailto or WhatsApp address outside the application; false when it was refused. */
  open(address: string): Promise<boolean>
}

export interface Clipboard {
  copy(text: string): Promise<boolean>
}

/** The address if it may be opened: one that came from a server or a record must not run anything here. */
export function outsideAddress(address: string): string | null {
  const url = URL.parse(address.trim())
  return url && ['https:', 'tel:', 'mailto:'].includes(url.protocol) ? url.href : null
}

export function browserLinks(): Links {
  return {
    async open(address) {
      const outside = outsideAddress(address)
      if (!outside) return false
      const link = document.createElement('a')
      link.href = outside
      // A call or a mail opens outside the browser, and a new tab would stay behind empty.
      if (outside.startsWith('https:')) link.target = '_blank'
      link.rel = 'noopener noreferrer'
      link.click()
      return true
    },
  }
}

export function browserClipboard(): Clipboard {
  return {
    async copy(text) {
      try {
        await navigator.clipboard.writeText(text)
        return true
      } catch {
        return false
      }
    },
  }
}

/** `opened` holds the addresses that were let through. */
export function scriptedLinks() {
  const opened: string[] = []
  return {
    opened,
    async open(address: string) {
      const outside = outsideAddress(address)
      if (outside) opened.push(outside)
      return outside !== null
    },
  }
}

export function scriptedClipboard() {
  const clipboard = {
    text: '',
    async copy(text: string) {
      clipboard.text = text
      return true
    },
  }
  return clipboard
}
