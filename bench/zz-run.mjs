import { chromium } from 'playwright-core'
import { createServer } from 'vite'
const server = await createServer({ logLevel: 'error', server: { port: 4342 } }); await server.listen()
const b = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--disable-gpu'] })
const page = await b.newPage()
page.on('console', m => console.log(m.text())); page.on('pageerror', m => console.log(m))
await page.goto('http://127.0.0.1:4342/bench/zz-audit.html'); await page.waitForFunction('window.zz', null, { timeout: 60000 })
for (let i = 0; i < 2; i++) console.log(await page.evaluate('window.zz()'))
await b.close(); await server.close(); process.exit(0)
