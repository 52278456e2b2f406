import type { TextTable } from './table';

/** The form that reports a post or a person. */
export const reportsTexts = {
  'appeal.report.alreadyPost': [
    "You've already reported this content. Please don't submit it again.",
    '你已举报过该内容，请勿重复提交。',
  ],
  'appeal.report.alreadyUser': [
    "You've already reported this user. Please don't submit it again.",
    '你已举报过该用户，请勿重复提交。',
  ],

  'postReport.reasonTitle': ['Choose a reason', '请选择举报原因'],
  'postReport.detailTitle': ['Report', '举报'],
  'postReport.successTitle': ['Report submitted', '举报已提交'],
  'postReport.post': ['Post', '动态帖子'],
  'postReport.user': ['User', '用户'],
  'postReport.edit': ['Edit', '修改'],
  'postReport.allReasons': ['All reasons', '全部举报原因'],
  'postReport.next': ['Next', '下一步'],
  'postReport.selectedReason': ['Selected reason', '举报原因'],
  'postReport.details': ['Additional details (optional)', '补充说明（选填）'],
  'postReport.detailsPlaceholder': [
    'Describe the issue and any details that may help our review.',
    '请描述具体违规情况，并提供有助于审核的细节…',
  ],
  'postReport.screenshots': ['Screenshots', '截图证据'],
  'postReport.add': ['Add', '添加'],
  'postReport.removeScreenshot': ['Remove screenshot', '移除截图'],
  'postReport.privacyNote': [
    'Your identity will remain private. The author will not know who reported this post.',
    '我们会保护你的隐私，作者不会获知举报人身份。',
  ],
  'postReport.onceNote': [
    'You only need to report this post once.',
    '同一内容仅需举报一次，重复提交不影响处理优先级。',
  ],
  'postReport.submit': ['Submit report', '提交举报'],
  'postReport.alreadyReported': ['Already reported', '你已举报该帖子'],
  'postReport.alreadyReportedUser': ['Already reported', '你已举报该用户'],
  'postReport.willReview': ['We will review it as soon as possible.', '平台将尽快处理你的举报。'],
  'postReport.postUnderReview': [
    'This post is already under review.',
    '该帖子举报正在处理中，请勿重复提交。',
  ],
  'postReport.userUnderReview': [
    'This user is already under review.',
    '该用户举报正在处理中，请勿重复提交。',
  ],
  'postReport.number': ['Report number', '举报编号'],
  'postReport.hiddenNote': [
    'This post is hidden from you. Other people can still see it.',
    '该 Post 已对你隐藏，其他用户浏览不受影响。',
  ],
  'postReport.resultNote': [
    'We will send the result to you by in-app message.',
    '处理结果将通过系统消息通知你。',
  ],
  'postReport.anonymousNote': [
    'The reported user will not know who reported them.',
    '被举报人不会知道举报人身份。',
  ],
  'postReport.done': ['Done', '完成'],
  'postReport.alreadyToast': ['Already reported, under review', '你已举报该帖子，正在处理中'],
  'postReport.alreadyUserToast': ['Already reported, under review', '你已举报该用户，正在处理中'],
  'postReport.numberToast': ['Report #{{id}}', '举报编号 #{{id}}'],

  'postReport.categories.danger': ['Illegal or dangerous content', '违法与危险内容'],
  'postReport.categories.sexual': ['Sexual or suggestive content', '色情低俗'],
  'postReport.categories.harassment': ['Harassment or bullying', '骚扰与霸凌'],
  'postReport.categories.deception': ['False or deceptive information', '虚假与欺骗信息'],
  'postReport.categories.infringement': ['Infringement', '侵犯权益'],
  'postReport.categories.web3': ['Web3-related risk', 'Web3 相关风险'],
  'postReport.categories.spam': ['Spam and advertising', '垃圾信息与广告'],
  'postReport.categories.minor': ['Minor safety', '未成年人保护'],
  'postReport.categories.other': ['Other', '其他'],

  'postReport.summaries.danger': [
    'Terrorism, violence, drugs, weapons, scams or gambling',
    '涉恐涉暴、毒品枪支、诈骗、赌博',
  ],
  'postReport.summaries.sexual': [
    'Sexual content or suggestive material',
    '色情内容、擦边低俗内容',
  ],
  'postReport.summaries.harassment': [
    'Personal attacks, insults, threats or sexual harassment',
    '人身攻击、辱骂、威胁、性骚扰',
  ],
  'postReport.summaries.deception': [
    'False identity, impersonation, false claims or scam links',
    '虚假身份、冒充他人、虚假宣传、诈骗链接',
  ],
  'postReport.summaries.infringement': [
    'Privacy, likeness or copyright infringement',
    '侵犯隐私、肖像权或著作权',
  ],
  'postReport.summaries.web3': [
    'Phishing, malicious contracts, fake airdrops or tokens',
    '钓鱼链接、恶意合约、虚假空投、假代币',
  ],
  'postReport.summaries.spam': [
    'Spam, flooding or malicious promotion',
    '垃圾广告、刷屏、恶意引流',
  ],
  'postReport.summaries.minor': [
    'Inappropriate content involving minors',
    '涉及未成年人的不当内容',
  ],
  'postReport.summaries.other': ['None of the above', '以上都不符合'],

  'postReport.reasons.violence': ['Terrorism or violence', '涉恐涉暴'],
  'postReport.reasons.weaponsDrugs': ['Drugs or weapons', '涉毒涉枪'],
  'postReport.reasons.fraud': ['Fraud', '诈骗'],
  'postReport.reasons.gambling': ['Gambling', '赌博'],
  'postReport.reasons.sexualContent': ['Sexual content', '色情内容'],
  'postReport.reasons.suggestiveContent': ['Suggestive content', '擦边低俗'],
  'postReport.reasons.insults': ['Personal attacks or insults', '人身攻击 / 辱骂'],
  'postReport.reasons.threats': ['Threats', '威胁'],
  'postReport.reasons.sexualHarassment': ['Sexual harassment', '性骚扰'],
  'postReport.reasons.impersonation': ['False identity or impersonation', '虚假身份 / 冒充他人'],
  'postReport.reasons.falseClaimsDetail': ['False claims', '虚假宣传'],
  'postReport.reasons.fraudLink': ['Scam link', '诈骗链接'],
  'postReport.reasons.privacyInfringement': [
    'Privacy or likeness infringement',
    '侵犯隐私 / 肖像权',
  ],
  'postReport.reasons.plagiarism': ['Plagiarism or copied content', '抄袭搬运'],
  'postReport.reasons.phishing': ['Phishing link', '钓鱼链接'],
  'postReport.reasons.maliciousContract': ['Malicious contract address', '恶意合约地址'],
  'postReport.reasons.fakeAirdrop': ['Fake airdrop scam', '虚假空投诈骗'],
  'postReport.reasons.fakeToken': ['Fake token', '假代币'],
  'postReport.reasons.spam': ['Spam or advertising', '垃圾广告'],
  'postReport.reasons.flooding': ['Flooding', '刷屏'],
  'postReport.reasons.maliciousTraffic': ['Malicious promotion', '恶意引流'],
  'postReport.reasons.minorInappropriate': [
    'Inappropriate content involving minors',
    '涉及未成年人的不当内容',
  ],
  'postReport.reasons.other': ['Other', '其他'],
  'postReport.reasons.falseInfo': ['False information', '虚假信息'],
} as const satisfies TextTable;
