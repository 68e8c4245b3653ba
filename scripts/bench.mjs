import { installChromium } from './install.mjs'

installChromium()
const { runnerImport } = await import('vite')
const { module } = await runnerImport('/bench/run.ts', {
  configFile: false,
  resolve: { tsconfigPaths: true },
})
await module.runBench()
process.exit()
