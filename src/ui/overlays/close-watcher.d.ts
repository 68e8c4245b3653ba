/** Android's back gesture and the Escape key, as Chromium tells them. */
declare class CloseWatcher extends EventTarget {
  constructor(options?: { signal?: AbortSignal })
  onclose: (() => void) | null
}
