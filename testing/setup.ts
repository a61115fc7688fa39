import { afterEach } from 'vitest'

afterEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  document.body.innerHTML = ''
})

// A failed search prints the page; a few lines of it are enough.
process.env.DEBUG_PRINT_LIMIT ??= '2500'
