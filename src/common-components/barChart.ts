import { defineAsyncComponent, h } from 'vue'
import Loading from './Loading.vue'

/** The figures on a page don't wait for the code that draws, and do without it. */
export const BarChart = defineAsyncComponent({
  loader: () => import('./DrawnBars.vue'),
  delay: 0,
  loadingComponent: () => h('div', { class: 'card-waiting', style: 'height: 260px' }, h(Loading)),
  errorComponent: () => '图表没有加载出来',
})
