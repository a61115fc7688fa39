import { CommonPicker, datePickerProps, DEFAULT_FORMATS_DATEPICKER } from 'element-plus'
import 'element-plus/es/components/date-picker/style/css'
import { defineAsyncComponent, defineComponent, h, onBeforeUnmount, onMounted } from 'vue'

const loadCalendar = () => import('./dateCalendar')
const Calendar = defineAsyncComponent(loadCalendar)

/** By then the page is there, and nobody has got as far as a date. */
const FETCHED_AFTER_MS = 1500

/**
 * The kit's date picker, made of its own parts, except that the calendar is fetched after the page, and drawn
 * when it first opens. The kit draws it with the page: up to 84 days for each field. Every `<el-date-picker>`
 * is this one.
 */
export default defineComponent({
  name: 'DatePicker',
  props: datePickerProps,
  emits: ['update:modelValue'],
  setup(props, { emit, slots }) {
    let drawn = false
    let timer: ReturnType<typeof setTimeout>
    onMounted(() => (timer = setTimeout(() => loadCalendar().catch(() => {}), FETCHED_AFTER_MS)))
    onBeforeUnmount(() => clearTimeout(timer))

    return () =>
      h(
        CommonPicker,
        {
          ...props,
          // Beside its field it would cover the other filters.
          fallbackPlacements: ['bottom-end', 'top', 'top-end'],
          format: props.format ?? DEFAULT_FORMATS_DATEPICKER[props.type],
          'onUpdate:modelValue': (value) => emit('update:modelValue', value),
        },
        {
          'range-separator': slots['range-separator'],
          default: (picker: { visible: boolean }) => {
            drawn ||= picker.visible
            return drawn && h(Calendar, { ...picker, disabled: props.disabled, border: false })
          },
        },
      )
  },
})
