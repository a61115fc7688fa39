import { CommonPicker, datePickerProps, DEFAULT_FORMATS_DATEPICKER } from 'element-plus'
import 'element-plus/es/components/date-picker/style/css'
import dayjs, { type Dayjs } from 'dayjs'
import { defineAsyncComponent, defineComponent, h, onBeforeUnmount, onMounted } from 'vue'

const loadCalendar = () => import('./dateCalendar')
const Calendar = defineAsyncComponent(loadCalendar)

/** By then the page is there, and nobody has got as far as a date. */
const FETCHED_AFTER_MS = 1500

/** What the kit hands to the calendar in its slot. */
interface Picker {
  visible: boolean
  onSetPickerOption: (option: [name: string, use: unknown]) => void
}

/**
 * The kit leaves it to the calendar to read what was typed. Whoever types a day and presses Enter before the calendar
 * has come, or while it can't be fetched, is understood all the same. The calendar brings its own way with it.
 */
function readWithoutCalendar(
  { onSetPickerOption }: Picker,
  format: string,
  isDisabled?: (day: Date) => boolean,
): void {
  const read = (typed: string) => dayjs(typed, format)
  const isOpen = (day: Dayjs) => day.isValid() && !isDisabled?.(day.toDate())
  const inOrder = (days: Dayjs[]) => days.every((day, at) => !at || !day.isBefore(days[at - 1]))
  onSetPickerOption([
    'parseUserInput',
    (typed: string | string[]) => (Array.isArray(typed) ? typed.map(read) : read(typed)),
  ])
  onSetPickerOption([
    'isValidValue',
    (chosen: Dayjs | Dayjs[]) => [chosen].flat().every(isOpen) && inOrder([chosen].flat()),
  ])
}

/**
 * The kit's date picker, made of its own parts, except that the calendar is fetched after the page, and drawn
 * when it first opens. The kit draws it with the page: up to 84 days for each field. Every `<el-date-picker>`
 * is this one. Its days are written as the services write them.
 */
export default defineComponent({
  name: 'DatePicker',
  props: { ...datePickerProps, valueFormat: { type: String, default: 'YYYY-MM-DD' } },
  emits: ['update:modelValue'],
  setup(props, { emit, slots }) {
    let drawn = false
    let timer: ReturnType<typeof setTimeout>
    onMounted(() => (timer = setTimeout(() => loadCalendar().catch(() => {}), FETCHED_AFTER_MS)))
    onBeforeUnmount(() => clearTimeout(timer))

    return () => {
      const format = props.format ?? DEFAULT_FORMATS_DATEPICKER[props.type]
      return h(
        CommonPicker,
        {
          ...props,
          // Beside its field it would cover the other filters.
          fallbackPlacements: ['bottom-end', 'top', 'top-end'],
          format,
          'onUpdate:modelValue': (value) => emit('update:modelValue', value),
        },
        {
          'range-separator': slots['range-separator'],
          default: (picker: Picker) => {
            if (!drawn && picker.visible) {
              drawn = true
              readWithoutCalendar(picker, format, props.disabledDate as ((day: Date) => boolean) | undefined)
            }
            return drawn && h(Calendar, { ...picker, disabled: props.disabled, border: false })
          },
        },
      )
    }
  },
})
