import { expect, test } from 'vitest'
import { outsideAddress } from './links'

test.each([
  [' https://wa.me/6281234567890?text=Halo ', 'https://wa.me/6281234567890?text=Halo'],
  ['tel:+6281234567890', 'tel:+6281234567890'],
  ['mailto:wali@example.com', 'mailto:wali@example.com'],
  ['http://example.com/', null],
  ['javascript:alert(1)', null],
  ['java\nscript:alert(1)', null],
  ['data:text/html,<script>', null],
  ['intent://scan/#Intent;end', null],
  ['/izin', null],
  ['', null],
])('%j opens as %j', (address, opened) => {
  expect(outsideAddress(address)).toBe(opened)
})
