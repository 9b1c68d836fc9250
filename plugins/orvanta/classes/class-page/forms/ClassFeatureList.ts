/*
 * Works out which features to advertise for a class, from the school's configuration and the
 * user's permissions. Each candidate carries its text, icon and a flag, and one filter at the end
 * drops those that are switched off or need student accounts that the class will not have.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { CLASS_FEATURES } from '../shell/CLASS_PAGE_CONSTANTS.ts'

/** What only students with accounts of their own can have. */
const NEED_ACCOUNTS: readonly string[] = [
  CLASS_FEATURES.ASSIGNMENTS,
  CLASS_FEATURES.STUDENT_ACCOUNTS,
  CLASS_FEATURES.PARENT_APP,
]

/** What a new class offers at this school. */
export const ClassFeatureList = {
  getEnabledFeatures({ withAccounts = true } = {}) {
    const texts = lang.class.teacher.createEditClass.create.features
    // One of the three channels is enough for sharing to be offered.
    const canShare = AppConfig.allowEmail() || AppConfig.allowFacebook() || AppConfig.allowTwitter()
    // The name is the key in CLASS_FEATURES, while NEED_ACCOUNTS holds the values. The filter
    // below matches the two, so the features listed there need a value equal to their key.
    const feature = (name: keyof typeof CLASS_FEATURES, str: string, icon: string, capable: boolean) => ({
      name,
      str,
      iconCls: `p-icon-${icon}`,
      capable,
    })
    // The order here is the order on screen. With withAccounts false, assignments, student
    // accounts and the parent app are dropped even if the school has them; results history has no
    // condition and stays in either case.
    return [
      feature('SHARE_CONTENT', texts.shareContent, 'share', canShare),
      feature(
        'ASSIGNMENTS',
        texts.assignments,
        'edit',
        AppConfig.hasAssignment() && UserStore.hasPermission('TEACHER_ASSIGNMENT_ACCESS'),
      ),
      feature('STUDENT_ACCOUNTS', texts.studentAccounts, 'user-group', AppConfig.isStudentRosterEnabled()),
      feature('PARENT_APP', texts.parentApp, 'mobile-phone', AppConfig.isParentServiceEnabled()),
      feature(
        'ASSESSMENTS',
        texts.assessments,
        'resource-icon-assessment',
        UserStore.hasPermission('ASSESSMENT_ACCESS'),
      ),
      feature('RESULTS_HISTORY', texts.resultsHistory, 'bar-chart-o', true),
      feature(
        'AWARD_BADGES',
        texts.awardBadges,
        'trophy',
        AppConfig.hasBadges() && UserStore.hasPermission('BADGE_ACCESS'),
      ),
    ].filter(({ name, capable }) => capable && (withAccounts || !NEED_ACCOUNTS.includes(name)))
  },
}
