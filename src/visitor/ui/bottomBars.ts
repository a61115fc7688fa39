import { ref } from 'vue'

/** How many screens show a `BottomBar`: while one leaves and another enters, there can be two. */
export const bottomBars = ref(0)
