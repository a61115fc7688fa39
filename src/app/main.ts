/*
 * Starts the client in the browser. Pinia and the router are installed before the session starts,
 * and the app is mounted last, when the click guard is active too.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createWebHistory } from 'vue-router'
import '@/core/ui/tokens.css'
import { guardClicks } from '@/core/use/clickGuard'
import App from './App.vue'
import { createClientRouter } from './router'
import { startSession } from './startSession'

const router = createClientRouter(createWebHistory())
const app = createApp(App).use(createPinia()).use(router)
startSession(app, router)
guardClicks()
app.config.errorHandler = (error, _screen, where) => console.error('[unhandled]', where, error)
app.mount('#app')
