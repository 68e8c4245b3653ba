/** Forms write it in many ways; what they don't say counts as male. */
export function looksFemaleGender(value: unknown): boolean {
  const text = String(value ?? '')
    .trim()
    .toUpperCase()
  return /^P(?!RIA|UTRA)|PEREMPUAN|WANITA/.test(text)
}
