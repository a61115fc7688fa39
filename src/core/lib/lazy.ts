import {
  defineAsyncComponent,
  defineComponent,
  onMounted,
  ref,
  type AsyncComponentLoader,
  type Component,
} from 'vue'

/**
 * Path of the page whose code could not be loaded, after a new deployment or a lost connection; else empty.
 */
export const unreachablePath = ref('')

/** Replaces a component that could not be loaded. It closes at once, so that the next click loads it again. */
const LoadFailed = defineComponent({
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
 * A component that is loaded when it is first shown, such as a dialog:
 * `const GateDialog = lazy(() => import('./GateDialog.vue'))`. If loading fails, `UnreachableScreen` tells the
 * user. For parts that the user didn't open, such as decorations, use `defineAsyncComponent`: it fails silently.
 */
export const lazy = <Part extends Component>(loader: AsyncComponentLoader<Part>): Part =>
  defineAsyncComponent({ loader, errorComponent: LoadFailed })
