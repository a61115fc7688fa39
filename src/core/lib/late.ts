import { defineAsyncComponent, defineComponent, onMounted, ref, type Component } from 'vue'

/** The path of what could not be fetched: a new version was deployed, or the network dropped. */
export const unreachablePath = ref('')

/** In place of such a part. Its parent takes it away like one that was closed, so that the next press tries again. */
const Missing = defineComponent({
  emits: ['closed'],
  setup(_, { emit }) {
    unreachablePath.value = location.pathname + location.search
    onMounted(() => emit('closed'))
    return () => null
  },
})

/**
 * A part of a screen, such as a dialog, that is fetched when it is first shown:
 * `const GateDialog = late(() => import('./GateDialog.vue'))`. When it doesn't come, the notice of pages says so.
 */
export const late = <Part extends Component>(loader: () => Promise<{ default: Part }>): Part =>
  defineAsyncComponent({ loader, errorComponent: Missing })
