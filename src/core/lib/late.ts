import {
  defineAsyncComponent,
  defineComponent,
  onMounted,
  ref,
  type AsyncComponentLoader,
  type Component,
} from 'vue'

/** The path of what could not be fetched: a new version was deployed, or the network dropped. */
export const unreachablePath = ref('')

/** In place of such a part. Its parent takes it away like one that was closed, so that the next press tries again. */
const Missing = defineComponent({
  emits: ['closed', 'close'],
  setup(_, { emit }) {
    unreachablePath.value = location.pathname + location.search
    onMounted(() => {
      emit('closed')
      emit('close')
    })
    return () => null
  },
})

/**
 * A part of a screen, such as a dialog, that is fetched when it is first shown:
 * `const GateDialog = late(() => import('./GateDialog.vue'))`. When it doesn't come, the notice of pages says so.
 * What comes unasked may stay away without a word: that is `defineAsyncComponent`.
 */
export const late = <Part extends Component>(loader: AsyncComponentLoader<Part>): Part =>
  defineAsyncComponent({ loader, errorComponent: Missing })
