/** The icons that the module catalogue names. */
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
