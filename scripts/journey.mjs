import { installChromium, runNpm } from './install.mjs'

installChromium()
try {
  runNpm(['exec', '--no', '--', 'vite', 'build', '--logLevel', 'warn'])
  runNpm(['exec', '--no', '--', 'playwright', 'test', ...process.argv.slice(2)])
} catch {
  // The command that failed has already said why.
  process.exit(1)
}
