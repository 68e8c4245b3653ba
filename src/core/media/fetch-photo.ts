const ANSWER_MS = 20_000
const PAUSE_MS = 12_000

interface PhotoAnswer {
  /** 304 when the photo is still the one with the given tag. */
  readonly status: number
  readonly photo: Blob
  readonly etag: string | null
}

/**
 * Photos may lie on any host, so no token goes with the request. A slow line may take its time, as long as
 * something arrives.
 */
export async function fetchPhoto(url: string, knownEtag: string | null = null): Promise<PhotoAnswer> {
  const ending = new AbortController()
  let patience = setTimeout(() => ending.abort(), ANSWER_MS)
  const renewPatience = () => {
    clearTimeout(patience)
    patience = setTimeout(() => ending.abort(), PAUSE_MS)
  }
  try {
    const response = await fetch(url, {
      headers: knownEtag ? { 'If-None-Match': knownEtag } : {},
      credentials: 'omit',
      cache: 'no-store',
      signal: ending.signal,
    })
    const { status, headers } = response
    if (!response.ok && status !== 304) throw new Error(`The photo was refused with ${status}`)
    const arriving = response.body?.pipeThrough(
      new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
        transform(chunk, controller) {
          renewPatience()
          controller.enqueue(chunk)
        },
      }),
    )
    const photo = await new Response(arriving, { headers }).blob()
    return { status, photo, etag: headers.get('etag') }
  } finally {
    clearTimeout(patience)
  }
}
