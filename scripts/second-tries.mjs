/** @typedef {import('vitest/node').Reporter} Reporter */

/** Names what passed only at its second try, with the fault of the first, above the runner's closing lines.
 * @implements {Reporter} */
export default class SecondTries {
  /** @param {readonly import('vitest/node').TestModule[]} modules */
  onTestRunEnd(modules) {
    const tests = modules.flatMap(({ children }) => [...children.allTests()]).filter((test) => test.diagnostic()?.flaky)
    if (!tests.length) return
    console.log('\n Passed only at the second try:')
    for (const test of tests) {
      console.log(`   ${test.module.relativeModuleId} > ${test.fullName}`)
      console.log(`     ${test.result().errors?.[0]?.message?.split('\n')[0]}`)
    }
  }
}
