import { ref } from 'vue'

/** Number of visible `BottomBar`s. There can be two while one screen replaces another. */
export const bottomBarCount = ref(0)
