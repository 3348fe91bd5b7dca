/*
 * Turns the rows of a quotation list into separated text and writes it as a file. Each field comes
 * either from the values fetched for the export or from the list's own cells, so that rows which
 * were never on screen can be written too. The path is checked before the file is replaced, and
 * errors come back as text for the user.
 */
#include "quotelist/ExportText.h"

#include "data/quotes/GoodsInfo.h"
#include "sys/Files.h"
#include "sys/Text.h"

namespace {

constexpr int knownForAll = QuoteColumn::basic | QuoteColumn::quote;     // groups of columns

juce::String fieldOf (CQuotationViewBase& view, const std::string& code, const juce::String& key,
                      const BlockSortDataMgr& fetched)
{
    const auto* column = CQuotationTitleMgr::getInstance()->columnOf (key);
    const auto& info = goodsInfoOf (code);
    if (column == nullptr || waitsForTrade (*view.getQuotationData(), key))
        return {};
    // Outside the quote group nothing is looked up in the fetched values; the text of the list's
    // own cell is taken.
    if (column->group != QuoteColumn::quote)
    {
        const auto cell = view.createCell (code, key, 0);
        return cell == nullptr ? juce::String() : cell->text;
    }

    // A column whose value belongs to another instrument shows that instrument's name, once a
    // leader has been fetched for the code.
    if (const auto leader = fetched.getLeader (code); column->value.source.instrument != nullptr && ! leader.empty())
        return juce::String::fromUTF8 (goodsInfoOf (leader).name.c_str());
    const auto value = fetched.getValue (code, key.toStdString());
    // NaN means that no value was fetched; the text that the list would show is used then.
    return std::isnan (value) ? view.describeCell (code, key, 0).text : textOfValue (*column, value, info);
}

}

bool isFullListExport (const juce::StringArray& keys)
{
    // One key whose group shares no bit with the mask makes this false; an empty list of keys
    // gives true.
    return std::all_of (keys.begin(), keys.end(), [] (auto& key)
    {
        return (CQuotationTitleMgr::getInstance()->getColumnGroup (key) & knownForAll) != 0;
    });
}

juce::String exportText (CQuotationViewBase& view, const std::vector<std::string>& codes, const juce::StringArray& keys,
                         const BlockSortDataMgr& fetched, const juce::String& filePath)
{
    const juce::String separator = filePath.endsWithIgnoreCase (".txt") ? "\t" : ",";
    juce::MemoryOutputStream text;
    for (auto& key : keys)
    {
        const auto* column = CQuotationTitleMgr::getInstance()->columnOf (key);
        // An unknown key still gets its separator, because fieldOf also returns an empty field for
        // it and the headings stay above their columns.
        text << (column == nullptr ? juce::String() : column->caption) << separator;
    }
    text << "\n";

    for (auto& code : codes)
    {
        if (code.empty())
            continue;
        for (auto& key : keys)
            text << fieldOf (view, code, key, fetched) << separator;
        text << "\n";
    }
    return text.toUTF8();
}

juce::String checkExportFile (const juce::String& path)
{
    if (path.isEmpty())
        return L"请选择保存路径";
    const juce::File file (path);
    if (file.isDirectory() || (file.exists() && ! file.hasWriteAccess()))
        return L"无法覆盖该文件（只读或正被使用），请更换文件名。";
    // The check has a side effect: it creates the missing folders of the path.
    const auto folder = file.getParentDirectory().createDirectory();
    return folder.failed() ? juce::String (L"无法创建文件夹，请更换保存路径。") : juce::String();
}

bool writeExportFile (const juce::String& path, const juce::String& text, juce::String& error)
{
    error = checkExportFile (path);
    // Only tried after a passed check, so the more exact message of the check is kept.
    if (error.isEmpty() && ! sys::replaceFile (path.toStdString(), sys::toGbk (text.toStdString())))
        error = L"文件无法写入，请检查磁盘空间和权限。";
    return error.isEmpty();
}
