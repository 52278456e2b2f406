import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const moderationScreens = {
  HelpFeedback: whenOpened(
    async () => (await import('./help/HelpFeedbackScreen')).HelpFeedbackScreen,
  ),
  CustomerService: whenOpened(
    async () => (await import('./help/CustomerServiceScreen')).CustomerServiceScreen,
  ),
  ReportRestricted: whenOpened(
    async () => (await import('./help/ReportRestrictedScreen')).ReportRestrictedScreen,
  ),
  NotificationCenter: whenOpened(
    async () => (await import('./help/NotificationCenterScreen')).NotificationCenterScreen,
  ),
  PenaltyNotice: whenOpened(
    async () => (await import('./appeals/PenaltyNoticeScreen')).PenaltyNoticeScreen,
  ),
  ViolationRecords: whenOpened(
    async () => (await import('./appeals/ViolationRecordsScreen')).ViolationRecordsScreen,
  ),
  AppealSubmit: whenOpened(
    async () => (await import('./appeals/AppealSubmitScreen')).AppealSubmitScreen,
  ),
  AppealResult: whenOpened(
    async () => (await import('./appeals/AppealResultScreen')).AppealResultScreen,
  ),
  AccountAppeal: whenOpened(
    async () => (await import('./account/AccountAppealScreen')).AccountAppealScreen,
  ),
} satisfies Screens;
