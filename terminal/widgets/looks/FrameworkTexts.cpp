#include "widgets/looks/FrameworkTexts.h"

#include <juce_core/juce_core.h>

static const char* const texts = R"texts(
"Cut" = "剪切"
"Copy" = "复制"
"Paste" = "粘贴"
"Delete" = "删除"
"Select All" = "全选"
"Undo" = "撤销"
"Redo" = "重做"

"OK" = "确定"
"Cancel" = "取消"
"Yes" = "是"
"No" = "否"
"(no choices)" = "（无选项）"
"(nothing selected)" = "（未选择）"

"Open" = "打开"
"Save" = "保存"
"Choose" = "选择"
"file:" = "文件："
"New Folder" = "新建文件夹"
"Create Folder" = "新建"
"Please enter the name for the folder" = "请输入文件夹名称"
"Couldn't create the folder!" = "无法创建文件夹！"
"Go up to parent directory" = "上一级文件夹"
"Home folder" = "主文件夹"
"Desktop" = "桌面"
"Documents" = "文档"
"Music" = "音乐"
"Pictures" = "图片"
"File already exists" = "文件已存在"
"There's already a file called: FLNM" = "已有同名文件：FLNM"
"Are you sure you want to overwrite it?" = "是否替换？"
"Overwrite" = "替换"
)texts";

void useChineseFrameworkTexts()
{
    juce::LocalisedStrings::setCurrentMappings (new juce::LocalisedStrings (juce::String::fromUTF8 (texts), false));
}
