import type { TextTable } from './table';

/** Notices after a report or an appeal; each line is a text of its own. */
export const moderationNoticesTexts = {
  'penalty.warn': ['Warning', '警告'],
  'penalty.mute_3d': ['Muted for 3 days', '禁言 3 天'],
  'penalty.mute_7d': ['Muted for 7 days', '禁言 7 天'],
  'penalty.ban_30d': ['Account banned', '封禁账号'],
  'penalty.ban_permanent': ['Account permanently banned', '永久封禁账号'],
  'penalty.hide_content': ['Related content removed', '下架相关内容'],
  'penalty.unnamed': ['Penalty', '相关处置'],
  'penalty.original': ['Original penalty', '原处罚'],

  'reportReason.spam': ['Spam', '垃圾信息'],
  'reportReason.harassment': ['Harassment', '骚扰'],
  'reportReason.hate_speech': ['Hate speech', '仇恨言论'],
  'reportReason.sexual_content': ['Sexual content', '色情内容'],
  'reportReason.scam': ['Scam', '诈骗'],
  'reportReason.other': ['Other', '其他'],
  'reportReason.unnamed': ['Not specified', '未说明'],

  'notice.reportID': ['Report ID: #{{id}}', '举报编号：#{{id}}'],
  'notice.reportReason': ['Reason: {{reason}}', '举报理由：{{reason}}'],
  'notice.subjectNamed': ['"{{name}}"', '「{{name}}」'],
  'notice.subjectWithID': ['"{{name}}" (user ID {{id}})', '「{{name}}」（用户ID {{id}}）'],
  'notice.subjectID': ['user ID {{id}}', '用户ID {{id}}'],
  'notice.subjectUnknown': ['the reported user', '对方用户'],

  'notice.outcomeTitle': ['[Report Result]', '【举报处理结果】'],
  'notice.handled': [
    'Your report on {{subject}} has been handled.',
    '你举报的 {{subject}} 已处理完毕。',
  ],
  'notice.handledThanks': [
    'After review, we have taken action against the user. Thank you for helping keep the community safe.',
    '经核实，我们已对相关用户采取处理措施。感谢你帮助维护社区环境。',
  ],
  'notice.reviewed': ['Your report has been reviewed.', '你提交的举报已审阅完毕。'],
  'notice.reportedUser': ['Reported user: {{subject}}', '被举报人：{{subject}}'],
  'notice.reviewedThanks': [
    'After review, we found no violation that requires further action. Thank you for your feedback.',
    '经审阅，暂未发现需进一步处理的违规。感谢你的反馈。',
  ],

  'notice.penaltyTitle': ['[Community Notice]', '【社区处置通知】'],
  'notice.penalised': [
    'After review, your content or account has been penalized for violating the community rules.',
    '经核实，你的内容/账号因违反社区规则已被处置。',
  ],
  'notice.violationReason': ['Reason: {{reason}}', '违规原因：{{reason}}'],
  'notice.action': ['Action: {{penalty}}', '处置措施：{{penalty}}'],
  'notice.post': ['Related post: {{id}}', '涉及动态：{{id}}'],
  'notice.note': ['Note: {{note}}', '备注：{{note}}'],
  'notice.penaltyID': ['Penalty ID: #{{id}}', '处罚编号：#{{id}}'],
  'notice.afterBan': [
    'If you disagree, log in again and tap "Appeal" in the notice (within 180 days), or email {{email}} with report ID #{{id}}.',
    '如有异议，可重新登录，在提示弹窗中点「申诉」提交（180 天内）；也可发邮件至 {{email}}，并注明举报编号 #{{id}}。',
  ],
  'notice.appealBefore': [
    'If you disagree, you can appeal before {{deadline}} (one appeal per penalty) via "Appeal" in this message, or Settings → Help & Feedback → Account Appeal.',
    '如有异议，可在 {{deadline}} 前提交申诉（每条处罚仅 1 次）。入口：消息内「我要申诉」，或「设置 → 帮助与反馈 → 账号申诉」。',
  ],
  'notice.appealSoon': [
    'If you disagree, you can appeal within 7 days via Settings → Help & Feedback → Account Appeal (one appeal per penalty).',
    '如有异议，可在处置后 7 天内通过「设置 → 帮助与反馈 → 账号申诉」提交申诉（每条处罚仅 1 次）。',
  ],
  'notice.deadline': ['{{time}} (UTC+8)', '{{time}}（UTC+8）'],

  'notice.appealTitle': ['[Appeal Result]', '【申诉结果】'],
  'notice.appealApproved': [
    'Your appeal has been approved and the penalty has been revoked.',
    '你的申诉已通过，处罚已撤销。',
  ],
  'notice.appealRejected': [
    'Your appeal was not approved. The original penalty stands.',
    '申诉未通过，维持原处罚。',
  ],
  'notice.appealID': ['Appeal ID: #{{id}}', '申诉编号：#{{id}}'],
  'notice.originalPenaltyID': ['Penalty ID: #{{id}}', '原处罚编号：#{{id}}'],
  'notice.originalAction': ['Original action: {{penalty}}', '原处置：{{penalty}}'],
  'notice.revoked': [
    'The violation is marked as revoked and no longer counts toward your 90-day violation total.',
    '违规记录已标记为「已撤销」，不再计入 90 天违规次数。',
  ],
  'notice.reviewNote': ['Review note: {{note}}', '复核说明：{{note}}'],
  'notice.rejectedBecause': ['Reason: {{note}}', '理由：{{note}}'],
  'notice.askSupport': [
    'If you still have questions, contact support via Settings → Help & Feedback → Contact Support.',
    '如仍有疑问，可通过「设置 → 帮助与反馈 → 联系客服」咨询。',
  ],

  'appeal.action.appeal': ['Appeal', '我要申诉'],
} as const satisfies TextTable;
