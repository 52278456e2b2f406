import type { TextTable } from './table';

export const chatFilesTexts = {
  'chatFile.parsingWord': ['Parsing Word document…', '正在解析 Word 文档…'],
  'chatFile.parsingExcel': ['Parsing Excel spreadsheet…', '正在解析 Excel 表格…'],
  'chatFile.savedToDownloads': ['File saved to Downloads', '文件已保存到下载目录'],
  'chatFile.save': ['Download / Save', '下载/保存'],
  'chatFile.saveFailedRetry': ['Failed to save file. Try again.', '文件保存失败，请重试'],
  'chatFile.storageRequired': [
    'Storage permission is required to save files',
    '需要存储权限才能保存文件',
  ],
  'chatFile.unavailableUrl': ['File URL unavailable', '文件地址不可用'],
  'chatFile.notFound': ['File not found', '文件不存在'],
  'chatFile.downloadFailed': ['Download failed', '文件下载失败'],
  'chatFile.tooLargeHint': [
    'This file is large. Open it with a system app instead.',
    '文件较大，建议使用系统应用打开',
  ],
  'chatFile.openWithSystemApp': ['Open with system app', '用系统应用打开'],
  'chatFile.openFailed': ['Failed to open file', '打开文件失败'],
  'chatFile.sendingInProgress': [
    'A file is being sent. Try again shortly.',
    '文件发送中，请稍后再试',
  ],
  'chatFile.readInfoFailed': ['Unable to read file info', '无法读取文件信息'],
  'chatFile.docPreviewFailed': ['Document preview failed', '文档预览失败'],
  'chatFile.sheetPreviewFailed': ['Spreadsheet preview failed', '表格预览失败'],

  'chatFile.progress': ['File download progress', '文件下载进度'],
  'chatFile.downloading': ['Downloading {{progress}}', '正在下载 {{progress}}'],
  'chatFile.downloadingSize': ['Downloading… {{size}}', '正在下载… {{size}}'],
  'chatFile.downloaded': ['Downloaded. Tap to open', '下载完成，点击打开'],
  'chatFile.tapToRetry': ['Download failed. Tap to retry', '下载失败，点击重试'],

  'chatFile.empty': ['There is nothing in this document.', '文档内容为空'],
  'chatFile.locked': ['This document is protected by a password.', '该文档已设置密码保护'],
  'chatFile.rowsLeftOut': [
    'This sheet has {count} rows; only the first ones are shown.',
    '该工作表共 {count} 行，预览仅展示部分内容',
  ],
  'chatFile.columnsLeftOut': [
    'This sheet has {count} columns; only the first ones are shown.',
    '该工作表共 {count} 列，预览仅展示部分内容',
  ],
  'chatFile.showAll': ['Show everything as text', '以文本显示全部内容'],
  'chatFile.sheetsLeftOut': [
    '{count} more sheets are not shown. Open the file with a system app to see all of it.',
    '另有 {count} 个工作表未展示，请使用系统应用打开查看完整内容',
  ],
} as const satisfies TextTable;
