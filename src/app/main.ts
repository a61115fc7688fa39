import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createWebHistory } from 'vue-router'
import '@/core/ui/tokens.css'
import { guardPresses } from '@/core/use/press'
import App from './App.vue'
import { createClientRouter } from './router'
import { startSession } from './startSession'

const router = createClientRouter(createWebHistory())
const app = createApp(App).use(createPinia()).use(router)
startSession(app, router)
guardPresses()
app.config.errorHandler = (error, _screen, where) => console.error('[unhandled]', where, error)
app.mount('#app')
