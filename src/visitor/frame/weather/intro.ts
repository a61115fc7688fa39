import { ref } from 'vue'

/** The greeting covers the app for a moment; what opens by itself waits for its end. */
export const intro = ref<'due' | 'playing'>()
