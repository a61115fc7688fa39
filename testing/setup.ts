import { afterEach } from 'vitest'
import { nextTick } from 'vue'

afterEach(async () => {
  // Messages with one text are grouped, also with those of the test before.
  if (document.querySelector('.el-message')) {
    const { ElMessage } = await import('element-plus')
    ElMessage.closeAll()
    await nextTick()
  }
  localStorage.clear()
  sessionStorage.clear()
  document.body.innerHTML = ''
})

// A failed search prints the page; a few lines of it are enough.
process.env.DEBUG_PRINT_LIMIT ??= '2500'
