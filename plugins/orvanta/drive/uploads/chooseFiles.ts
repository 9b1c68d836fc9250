/** Has the user choose files of some extensions or types. None: they have given up. */
export function chooseFiles(types: string[], { multiple = true } = {}): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', multiple, hidden: true })
  input.accept = types.join(',')
  // Some browsers forget an input that isn't in the page.
  document.body.append(input)
  return new Promise((resolve) => {
    for (const name of ['change', 'cancel']) {
      input.addEventListener(name, () => {
        resolve([...(input.files ?? [])])
        input.remove()
      })
    }
    // No press beside a panel, which would close it.
    input.addEventListener('click', (event) => event.stopPropagation())
    input.click()
  })
}
