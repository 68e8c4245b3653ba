import { installPackages } from './install.mjs'

installPackages()
const { build, preview } = await import('vite')
await build({ logLevel: 'warn' })
await preview({ preview: { port: Number(process.env.PORT || 4173) } })
