import { createServer } from 'node:net'
import { fail } from './install.mjs'

const port = Number(process.env.PORT || 4173)
await isFree(port)
const { build, preview } = await import('vite')
await build({ logLevel: 'warn' })
await preview({ preview: { port } })

/** Checked before the build, which would replace the files under a server that runs already. */
function isFree(port) {
  return new Promise(resolve => {
    const probe = createServer()
    probe.once('error', ({ code }) =>
      fail(`Port ${port} cannot be used (${code}). Does the app run already? PORT=… chooses another one.`),
    )
    probe.listen(port, '127.0.0.1', () => probe.close(resolve))
  })
}
