/** For whoever looks into a device's console; people see nothing of it. */
export function log(line: string): void {
  console.debug(line)
}
