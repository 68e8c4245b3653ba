import { installChromium, run } from './install.mjs'

installChromium()
try {
  run('npx', ['--no-install', 'vite', 'build', '--logLevel', 'warn'])
  run('npx', ['--no-install', 'playwright', 'test', ...process.argv.slice(2)])
} catch {
  // The command that failed has already said why.
  process.exit(1)
}
