/** The part of a date picker that opens. */
export { ElDatePickerPanel as default } from 'element-plus'
