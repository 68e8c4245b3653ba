const lastOn = new WeakMap<Element, HTMLElement>()

/** A ref for the element of a page. */
export function rememberFocus(page: HTMLElement | null): void {
  page?.addEventListener('focusin', ({ target }) => lastOn.set(page, target as HTMLElement))
}

/**
 * Gives keys and screen readers a place on the page that is seen, when what had the focus is gone: where they
 * left the page, or its heading.
 */
export function focusPage(): void {
  const page = document.querySelector<HTMLElement>('[data-page]:not([inert])')
  const now = document.activeElement
  if (!page || (now && now !== document.body && !now.closest('[inert]'))) return
  const start = page.querySelector('h1') ?? page
  start.tabIndex = -1
  for (const place of [lastOn.get(page), start]) {
    place?.focus({ preventScroll: true })
    if (document.activeElement === place) return
  }
}
