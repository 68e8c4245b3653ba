import { installChromium, installPackages, run } from './install.mjs'

installPackages()
installChromium()
run('npx', ['--no-install', 'vite', 'build', '--logLevel', 'warn'])
run('npx', ['--no-install', 'playwright', 'test', ...process.argv.slice(2)])
