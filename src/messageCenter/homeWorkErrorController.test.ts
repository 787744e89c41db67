import { expect, test } from 'vitest'
import type { Page } from '@/core/navigator'
import { stubPages } from '@/testing/pages'
import { runPage } from '@/testing/runPage'
import { paths } from '@/testing/seen'
import { homeWorkErrorController } from './homeWorkErrorController'

test.each([[['pages/home', 'pages/messageCenter/message']], [['pages/home']]])(
  'above %j the homework centre ends up on home',
  async below => {
    const stack = stubPages(below[0])
    for (const path of below.slice(1)) stack.push({ path } as Page)
    const { events, page, leave } = runPage(homeWorkErrorController)
    stack.push(page)
    await Promise.all([events.goHomeWork(), events.goHomeWork()])
    expect(paths()).toEqual(['pages/home', 'pages/homeWork/app/task'])
    leave()
  },
)
