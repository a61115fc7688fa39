/** Icons that the module catalogue refers to by name. */
export {
  Brush,
  Calendar,
  Film,
  Goods,
  Grid,
  House,
  KnifeFork,
  Odometer,
  Share,
  ShoppingBag,
  Ticket,
  Van,
} from '@element-plus/icons-vue'
