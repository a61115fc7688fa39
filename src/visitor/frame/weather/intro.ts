import { ref } from 'vue'

/** State of the intro, which covers the app for a moment after the start. Other automatic popups wait for its end. */
export const intro = ref<'due' | 'playing'>()
