/** Browsers name the file of a printed page after its title, in which most pages have only the application's name. */
export function namePrints(): void {
  let title: string | undefined
  addEventListener('beforeprint', () => {
    title ??= document.title
    document.title = printName(document)
  })
  addEventListener('afterprint', () => {
    document.title = title ?? document.title
    title = undefined
  })
}

/** The page's heading, and what it marks with `data-print-name`, such as the class whose results it shows. */
export function printName(page: Document): string {
  const parts = [page.querySelector('h1'), ...page.querySelectorAll('[data-print-name]')]
  const names = new Set(parts.map((part) => part?.textContent?.trim()))
  return [...names].filter(Boolean).join(' - ') || page.title
}
