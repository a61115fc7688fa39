import { CommonPicker, datePickerProps, DEFAULT_FORMATS_DATEPICKER } from 'element-plus'
import 'element-plus/es/components/date-picker/style/css'
import dayjs, { type Dayjs } from 'dayjs'
import { defineAsyncComponent, defineComponent, h, onBeforeUnmount, onMounted } from 'vue'

const loadCalendar = () => import('./dateCalendar')
const Calendar = defineAsyncComponent(loadCalendar)

/** The calendar is loaded after the page is visible, but before most users reach a date field. */
const LOAD_CALENDAR_AFTER_MS = 1500

/** The slot props that Element Plus passes to the calendar. */
interface Picker {
  visible: boolean
  onSetPickerOption: (option: [name: string, use: unknown]) => void
}

/**
 * In Element Plus, the calendar parses typed dates. This does so until the calendar is loaded, or when it can't be
 * loaded. The calendar then replaces these functions by its own.
 */
function parseWithoutCalendar(
  { onSetPickerOption }: Picker,
  format: string,
  isDisabled?: (day: Date) => boolean,
): void {
  const parse = (typed: string) => dayjs(typed, format)
  const isAllowed = (day: Dayjs) => day.isValid() && !isDisabled?.(day.toDate())
  const areInOrder = (days: Dayjs[]) =>
    days.every((day, index) => index === 0 || !day.isBefore(days[index - 1]))
  onSetPickerOption([
    'parseUserInput',
    (typed: string | string[]) => (Array.isArray(typed) ? typed.map(parse) : parse(typed)),
  ])
  onSetPickerOption([
    'isValidValue',
    (chosen: Dayjs | Dayjs[]) => {
      const days = [chosen].flat()
      return days.every(isAllowed) && areInOrder(days)
    },
  ])
}

/**
 * Used for every `<el-date-picker>`. It is Element Plus's date picker, but loads its calendar after the page, and
 * renders it when it opens for the first time. The original renders up to 84 days per field together with the page. The
 * model is a text in the format of the services, such as "2027-05-01".
 */
export default defineComponent({
  name: 'DatePicker',
  props: { ...datePickerProps, valueFormat: { type: String, default: 'YYYY-MM-DD' } },
  emits: ['update:modelValue'],
  setup(props, { emit, slots }) {
    let wasOpened = false
    let timer: ReturnType<typeof setTimeout>
    onMounted(() => {
      timer = setTimeout(() => loadCalendar().catch(() => {}), LOAD_CALENDAR_AFTER_MS)
    })
    onBeforeUnmount(() => clearTimeout(timer))

    return () => {
      const format = props.format ?? DEFAULT_FORMATS_DATEPICKER[props.type]
      return h(
        CommonPicker,
        {
          ...props,
          // Leaves out the default positions at the left and right, where the calendar would cover other filters.
          fallbackPlacements: ['bottom-end', 'top', 'top-end'],
          format,
          'onUpdate:modelValue': (value) => emit('update:modelValue', value),
        },
        {
          'range-separator': slots['range-separator'],
          default: (picker: Picker) => {
            if (!wasOpened && picker.visible) {
              wasOpened = true
              parseWithoutCalendar(picker, format, props.disabledDate as ((day: Date) => boolean) | undefined)
            }
            return wasOpened && h(Calendar, { ...picker, disabled: props.disabled, border: false })
          },
        },
      )
    }
  },
})
