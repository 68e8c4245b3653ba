import { installChromium, run } from './install.mjs'

installChromium()
try {
  run('npx', ['--no-install', 'vite', 'build', '--logLevel', 'warn'])
  run('npx', ['--no-install', 'playwright', 'test', ...process.argv.slice(2)])
} catch {
  // What failed has said so itself.
  process.exit(1)
}
