/** Forms write the gender in many ways. A missing or unknown one counts as male. */
export function looksFemaleGender(value: unknown): boolean {
  const text = String(value ?? '')
    .trim()
    .toUpperCase()
  return /^P(?!RIA|UTRA)|PEREMPUAN|WANITA/.test(text)
}
