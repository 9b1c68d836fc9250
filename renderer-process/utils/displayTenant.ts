/** A school's address as people know it: nobody types the first label of the public site's back-end. */
export function displayTenant(address: string): string {
  return address.replace('//prod.', '//')
}
