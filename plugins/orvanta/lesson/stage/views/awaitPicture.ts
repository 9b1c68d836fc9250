/** Milliseconds. Each further try comes twice as late. */
const FIRST_TRY = 10_000

/** Asks for a picture that didn't come until it does, or until the returned function is called. */
export function awaitPicture(address: string, onLoad: () => void): () => void {
  const picture = new Image()
  let delay = FIRST_TRY
  let timer = 0
  const tryLater = () => {
    timer = window.setTimeout(() => {
      picture.src = address
    }, delay)
    delay *= 2
  }
  picture.onload = onLoad
  picture.onerror = tryLater
  tryLater()
  return () => {
    clearTimeout(timer)
    picture.onload = null
    picture.onerror = null
  }
}
