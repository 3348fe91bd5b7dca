/*
 * Turns formulas and the lists of the store into archives and back. Each formula class has a save
 * and a load that go through the same fields in the same order, the derived ones after those of
 * CFormula. The store puts these records into files: readFile() notes which paths were unreadable
 * or damaged, and writeFile() decides by these notes whether and how a path may be replaced.
 * loadAll() reads the formulas before the common marks and the parameters, since both are applied
 * to formulas by name.
 */
#include <algorithm>

#include "data/formula/CodePacker.h"
#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaArchive.h"
#include "data/formula/FormulaCipher.h"
#include "data/formula/FormulaLimits.h"
#include "data/formula/NameInitials.h"
#include "sys/Files.h"
#include "sys/Notice.h"

// Formulas and the store's lists as files. Every file is written whole or not at all, and one that could not be read to
// its end is kept beside the next one written.

namespace {

// Changes with the meaning of the compiled code: then formulas are compiled again from their texts.
constexpr std::int32_t codeVersion = 1, cipherMarker = 0x52464d4c, endMark = -1;
// No valid UTF-8 text contains this byte, so it can't be taken for part of one.
constexpr char separator = '\xFF';

std::string join (const std::vector<std::string>& texts)
{
    // Every text ends with the separator, the last one too, so empty texts survive: "A" and ""
    // become A, FF, FF, while an empty list stays an empty string.
    std::string joined;
    for (const auto& one : texts)
        joined += one + separator;
    return joined;
}

std::vector<std::string> split (const std::string& joined)
{
    std::vector<std::string> texts;
    // Only what a separator ends counts as a text; anything behind the last one is dropped.
    for (size_t at = 0, end; (end = joined.find (separator, at)) != std::string::npos; at = end + 1)
        texts.push_back (joined.substr (at, end - at));
    return texts;
}

// The view points into the vector and ends with it or with its next reallocation. Items go to the
// file as they lie in memory, so a change to the layout of Item changes the file format.
template <typename Item>
std::string_view bytesOf (const std::vector<Item>& items)
{
    return { reinterpret_cast<const char*> (items.data()), items.size() * sizeof (Item) };
}

template <typename Item>
std::vector<Item> itemsOf (std::string_view bytes)
{
    // Copied, not cast, because the bytes may lie at any address. An incomplete item at the end is
    // dropped: 10 bytes give two items of 4.
    std::vector<Item> items (bytes.size() / sizeof (Item));
    if (! items.empty())
        std::char_traits<char>::copy (reinterpret_cast<char*> (items.data()), bytes.data(), items.size() * sizeof (Item));
    return items;
}

}

//==============================================================================
std::string CFormula::cipherKey() const
{
    // The key depends on these fields, so save() writes them in the open ahead of the hidden texts
    // and load() must have read them before it asks for the key. A new name or time of change
    // gives another key, which does no harm as each save hides everything afresh.
    FormulaWriter block;
    block.number (cipherMarker);
    block.number (modified);
    block.raw ({ reinterpret_cast<const char*> (reservedBlock.data()), reservedBlock.size() });
    block.raw (identification);
    block.raw (name);
    return formula_cipher::makeKey (block.getBytes());
}

// The order and width of each field here are the file format. A change needs the same change in
// load(), and in the smallest item sizes that load() gives to count().
void CFormula::save (FormulaWriter& out) const
{
    out.number (reservedWords[0]);
    out.number (modified);
    out.raw ({ reinterpret_cast<const char*> (reservedBlock.data()), reservedBlock.size() });
    out.text (identification);
    out.text (name);
    out.text (initials);
    out.number (std::int32_t (0));                   // labels: only code of old times needed them
    out.number (std::int32_t (compiled.variables.size()));
    out.raw (bytesOf (compiled.variables));
    out.number (std::int32_t (0));

    const auto key = cipherKey();
    // Packed before it is hidden, as encrypted bytes would hardly pack; load() goes the other way
    // round.
    const auto code = compiled.code.empty() ? std::string() : CodePacker::pack (bytesOf (compiled.code));
    // Five fields, of which the fourth is always empty and only keeps its place. An empty field is
    // written as an empty text and not encrypted, which load() takes as the sign that there is
    // nothing to open.
    for (const auto& field : { compiled.nameList, join (compiled.literals), code, std::string(), sourceText })
        out.text (field.empty() ? std::string() : formula_cipher::hide (field, key));

    out.number (std::int32_t (compiled.references.size()));
    for (const auto& one : compiled.references)
    {
        out.text (one.name);
        out.text (one.line);
    }
    out.number (std::int32_t (compiled.outputs.size()));
    for (const auto& one : compiled.outputs)
    {
        out.number (std::int32_t (FormulaResult::isLine));
        out.text (one.line->name);
        out.number (one.line->style);
        out.number (one.line->colour);
        out.number (one.line->attributes[0]);
        out.number (one.line->thickness);
        // Only the low byte of this attribute is stored, and load() reads it back as one byte.
        out.number (std::uint8_t (one.line->attributes[1]));
        out.number (std::int32_t (0));
    }

    out.number (reservedWords[1]);
    out.number (std::uint16_t (params.size()));
    for (const auto& one : params)
    {
        out.text (one.name);
        // The maximum comes before the minimum. The value the user has set is not among these: it
        // goes to the parameter file.
        for (const float value : { one.defaultValue, one.maximum, one.minimum, one.step })
            out.number (value);
    }
    out.text (reservedTexts[0]);
    out.text (description);
    out.text (reservedTexts[1]);
    out.text (alias);
    out.number (std::uint16_t (reservedWords[2]));
    out.number (reservedWords[3]);
    out.number (std::uint8_t (system));
    out.number (std::int32_t (0));
    out.number (flags);
}

bool CFormula::load (FormulaReader& in)
{
    reservedWords[0] = in.number<std::int32_t>();
    modified = in.number<std::int64_t>();
    const auto block = in.raw (reservedBlock.size());
    // After a failed read the block is empty and nothing is copied; otherwise it has exactly the
    // size of the target.
    std::copy (block.begin(), block.end(), reservedBlock.begin());
    identification = in.text();
    name = in.text();
    initials = in.text();
    if (initials.empty())
        initials = pinyinInitials (name);
    // The labels are stepped over, but their number is kept for the decision on compileError
    // below.
    const int labels = in.count (4);
    in.raw (size_t (labels) * 4);
    compiled.variables = itemsOf<std::int32_t> (in.raw (size_t (in.count (4)) * 4));
    in.raw (4);

    // A text that does not open takes the formula's meaning with it; an empty one is none.
    const auto key = cipherKey();
    std::string fields[5];
    // The loop goes on after a failure, but then every further text comes back empty and is
    // skipped.
    for (auto& field : fields)
    {
        const auto hidden = in.text();
        if (hidden.empty())
            continue;
        const auto plain = formula_cipher::show (hidden, key);
        if (! plain)
            in.fail();
        field = plain.value_or (std::string());
    }
    compiled.nameList = fields[0];
    compiled.literals = split (fields[1]);
    compiled.code = itemsOf<FormulaInstruction> (CodePacker::unpack (fields[2]));
    sourceText = fields[4];

    // Two texts take at least their two lengths, 8 bytes. With 80 bytes left a stored count above
    // 10 fails, so damaged bytes can't ask for a huge vector.
    compiled.references.resize (size_t (in.count (8)));
    for (auto& one : compiled.references)
    {
        one.name = in.text();
        one.line = in.text();
    }
    // 27 is the size of an output with an empty name: 4 for the kind, 4 for the length of the
    // name, then 4, 4, 2, 4, 1 and 4.
    compiled.outputs.resize (size_t (in.count (27)));
    for (auto& one : compiled.outputs)
    {
        in.number<std::int32_t>();
        one.line = std::make_shared<FormulaLine>();
        one.line->name = in.text();
        one.line->style = in.number<std::int32_t>();
        one.line->colour = in.number<std::int32_t>();
        one.line->attributes[0] = in.number<std::uint16_t>();
        one.line->thickness = in.number<float>();
        one.line->attributes[1] = in.number<std::uint8_t>();
        in.number<std::int32_t>();
    }

    reservedWords[1] = in.number<std::int32_t>();
    const auto count = in.number<std::uint16_t>();
    if (count > formula_limits::parameters)
        in.fail();
    // The count is read as 16 bits and not through count(), so it needs its own limit; a reader
    // that has failed gets no parameters at all.
    params.resize (in.isGood() ? count : 0);
    for (auto& one : params)
    {
        one.name = in.text();
        for (float* value : { &one.defaultValue, &one.maximum, &one.minimum, &one.step })
            *value = in.number<float>();
        // Written as a negation so that NaN also ends up with a step of 1.
        if (! (one.step > FormulaParam::unset))
            one.step = 1.0f;
    }
    reservedTexts[0] = in.text();
    description = in.text();
    reservedTexts[1] = in.text();
    alias = in.text();
    reservedWords[2] = in.number<std::uint16_t>();
    reservedWords[3] = in.number<std::int32_t>();
    system = in.number<std::uint8_t>() != 0;
    in.raw (4);
    flags = in.number<std::uint16_t>();

    // Code without outputs, or without a place for them, was never compiled; that with labels is of old times.
    compileError = labels == 0 && ! compiled.code.empty() && ! compiled.outputs.empty() && ! compiled.variables.empty() ? 0 : -1;
    // The formula now equals its record in the file. If the reader has failed, it may be filled
    // only in part, and readFormulas() drops it.
    changed = false;
    return in.isGood();
}

void CIndicator::save (FormulaWriter& out) const
{
    CFormula::save (out);
    out.number (std::uint8_t (mainChart));
    out.number (std::uint8_t (kLinesShown));
    out.number (std::int32_t (referenceLines.size()));
    out.raw (bytesOf (referenceLines));
    out.number (reservedFlag);
}

bool CIndicator::load (FormulaReader& in)
{
    // The result can be ignored: the reader remembers a failure, the reads below then give zeros,
    // and the last line reports it.
    CFormula::load (in);
    mainChart = in.number<std::uint8_t>() != 0;
    kLinesShown = in.number<std::uint8_t>() != 0;
    referenceLines = itemsOf<float> (in.raw (size_t (in.count (4)) * 4));
    reservedFlag = in.number<std::uint8_t>();
    return in.isGood();
}

void CTrader::save (FormulaWriter& out) const
{
    CFormula::save (out);
    // Style and colour alternate, signal by signal, so signalColours must have at least as many
    // elements as signalStyles.
    for (size_t i = 0; i < signalStyles.size(); ++i)
    {
        out.number (signalStyles[i]);
        out.number (signalColours[i]);
    }
    for (const auto word : stops.words)
        out.number (word);
}

bool CTrader::load (FormulaReader& in)
{
    CFormula::load (in);
    for (size_t i = 0; i < signalStyles.size(); ++i)
    {
        signalStyles[i] = in.number<std::int32_t>();
        signalColours[i] = in.number<std::uint32_t>();
    }
    for (auto& word : stops.words)
        word = in.number<std::int32_t>();
    return in.isGood();
}

//==============================================================================
namespace {

constexpr const char* systemFile = "sysFormula.dat";
constexpr const char* userFile = "customFormula.dat";
constexpr const char* commonFile = "commonFormula.dat";
constexpr const char* parameterFile = "customParamter.dat";

}

// True: all of it, or there is none. What could be read of a damaged file counts.
bool CFormulaMgr::readFile (const std::string& path, void (CFormulaMgr::*read) (FormulaReader&))
{
    const auto name = "公式文件“" + std::filesystem::path (path).filename().string() + "”";
    std::error_code why;
    const auto bytes = sys::readFile (path, &why);
    if (why)
    {
        // From here on writeFile() refuses this path, so a file whose content nobody could see
        // isn't replaced.
        unreadable.insert (path);
        sys::tellUser (name + "无法读取：" + sys::reasonText (why) + "。其中的公式本次不可用，也不会被改动。");
    }
    // No bytes and no error means that there is no such file, which counts as success.
    if (! bytes)
        return ! why;
    FormulaReader in (*bytes);
    // With a wrong heading nothing is read from the file, but it is still noted as damaged below.
    if (in.isGood())
        (this->*read) (in);
    if (! in.isGood())
    {
        damaged.insert (path);
        sys::tellUser (name + "已损坏，只读出了其中一部分。下次保存时，原文件会改名保留。");
    }
    return in.isGood();
}

bool CFormulaMgr::writeFile (const std::string& name, const FormulaWriter& out, sys::Written written)
{
    const auto path = folder + "/" + name;
    // A damaged file has to be moved out of the way first; if that fails, nothing is written and
    // it stays where it is.
    if (unreadable.contains (path) || (damaged.contains (path) && ! sys::setAside (path)))
        return false;
    // Forgotten once it is set aside, or the next save would set aside the good file written now.
    damaged.erase (path);
    // True tells only that the bytes were handed over for writing. The user's file is readable by
    // its owner alone, the others by everyone.
    sys::writeLater (path, out.getBytes(), std::move (written), name == userFile ? 0600 : 0644);
    return true;
}

void CFormulaMgr::readFormulas (FormulaReader& in)
{
    const bool current = in.number<std::int32_t>() == codeVersion;
    // A group takes at least 12 bytes: its id, the length of its name and its number of members.
    for (int i = in.count (12); i > 0; --i)
    {
        const auto id = in.number<std::int32_t>();
        const auto name = in.text();
        // A group that is already there keeps its name and only gains the members it lacks, so the
        // lists of the system's and the user's file are merged.
        auto& group = groups.try_emplace (id, Group { id, name, {} }).first->second;
        for (int k = in.count (4); k > 0; --k)
            if (const auto member = in.text(); in.isGood() && std::none_of (group.members.begin(), group.members.end(),
                                                                             [&] (const GroupMember& one) { return one.name == member; }))
                group.members.push_back ({ id, member });
    }

    std::vector<FormulaPtr> read;
    while (in.isGood())
    {
        const auto kind = in.number<std::int32_t>();
        if (kind == endMark)
            break;
        auto formula = CFormula::create (kind);
        if (formula == nullptr)
            in.fail();                               // more may follow, so this is no end
        // Records don't carry their length, so one of unknown kind can't be stepped over and
        // reading ends. The formulas before it are kept, the one that failed is not.
        if (formula == nullptr || ! formula->load (in))
            break;
        if (! current)
            formula->forgetCode();
        read.push_back (formula);
        addFormula (formula);
    }
    for (const auto& formula : read)                 // once all are there, for they may refer to one another
        formula->getProgram();
}

// All that stands in the user's file is his, whatever it says of itself: only so is it written there again.
void CFormulaMgr::readCustomFormulas (FormulaReader& in)
{
    // A copy from before the reading, to compare with afterwards. If the system has A and B and
    // the user's file brings B and C, then A is the same object as before and is left alone, C is
    // new and becomes the user's, and B becomes the user's while the system's B is kept in
    // shipped.
    const auto system = formulas;
    readFormulas (in);
    for (const auto& [name, formula] : formulas)
        if (const auto before = system.find (name); before == system.end())
            formula->setSystem (false);
        else if (before->second != formula)
        {
            formula->setSystem (false);
            shipped[name] = before->second;
        }
}

void CFormulaMgr::readCommon (FormulaReader& in)
{
    // A name without a formula is remembered, so that saveCommonFormulas() writes it again and the
    // mark isn't lost.
    for (int i = in.count (4); i > 0; --i)
    {
        const auto name = in.text();
        if (const auto formula = findFormula (name))
            formula->setCommon (true);
        else if (in.isGood() && ! name.empty())
            absentCommon.insert (name);
    }
    // Without the end mark the list may be cut short, so the file counts as damaged even if all
    // names were read.
    if (in.number<std::int32_t>() != endMark)
        in.fail();
}

void CFormulaMgr::readParameters (FormulaReader& in)
{
    // Both counts use 8: an entry has at least the length of its name and its number of values, a
    // value the length of its name and a float.
    for (int i = in.count (8); i > 0; --i)
    {
        const auto name = in.text();
        Values values;
        for (int k = in.count (8); k > 0; --k)
        {
            const auto parameter = in.text();
            values[parameter] = in.number<float>();
        }
        // Left before anything is applied, so a formula never gets part of its values from a
        // damaged entry.
        if (! in.isGood())
            return;
        // Values are matched by parameter name and not by position, so they stay right when a
        // formula's parameters change their order. Those of a formula that isn't there wait in
        // absentParameters for the next save.
        const auto formula = findFormula (name);
        if (formula == nullptr)
            absentParameters[name] = values;
        else
            for (size_t k = 0; k < formula->getParams().size(); ++k)
                if (const auto value = values.find (formula->getParams()[k].name); value != values.end())
                    formula->setParamValue (int (k), value->second);
    }
    if (in.number<std::int32_t>() != endMark)
        in.fail();
}

//==============================================================================
bool CFormulaMgr::loadAll (const std::string& path)
{
    // A given path is read anew on each call and leaves the state of the store's own files
    // untouched. The check for existence is needed because readFile() takes a missing file as
    // success.
    if (! path.empty())
        return std::filesystem::exists (path) && readFile (path, &CFormulaMgr::readFormulas);
    if (loaded)
        return sound;

    // Set whatever the reading brings: from now on it is writeFile() that guards unreadable and
    // damaged files.
    loaded = true;
    // Unlike the user's file, this one must exist: without it the load isn't sound.
    const bool systemSound = sys::readFile (folder + "/" + systemFile)
                          && readFile (folder + "/" + systemFile, &CFormulaMgr::readFormulas);
    std::error_code none;                            // a file of older versions: others could read what the user has found out
    using std::filesystem::perms;
    std::filesystem::permissions (folder + "/" + userFile, perms::group_all | perms::others_all, std::filesystem::perm_options::remove, none);
    // Has to follow the system's formulas, since readCustomFormulas() finds out what is the user's
    // by comparing with them.
    const bool userSound = readFile (folder + "/" + userFile, &CFormulaMgr::readCustomFormulas);
    readFile (folder + "/" + commonFile, &CFormulaMgr::readCommon);
    readFile (folder + "/" + parameterFile, &CFormulaMgr::readParameters);
    // Damage to the common marks or the parameters is told to the user but doesn't count here.
    return sound = systemSound && userSound;
}

// Before the first load this store knows nothing of what the files hold.
bool CFormulaMgr::mayWrite (const std::string& name) const
{
    return loaded || ! sys::readFile (folder + "/" + name);
}

bool CFormulaMgr::writeFormulas (const std::string& name, bool system)
{
    FormulaWriter out;
    out.number (codeVersion);
    out.number (std::int32_t (groups.size()));
    // All groups go into both files, whichever formulas follow; reading merges them again by id.
    for (const auto& [id, group] : groups)
    {
        out.number (std::int32_t (id));
        out.text (group.name);
        out.number (std::int32_t (group.members.size()));
        for (const auto& member : group.members)
            out.text (member.name);
    }
    for (const auto& [key, formula] : formulas)
        if (formula->isSystem() == system)
        {
            // The kind stands before the record because the reader needs it to create the right
            // class before it can load.
            out.number (std::int32_t (formula->getKind()));
            formula->save (out);
        }
    out.number (endMark);
    return writeFile (name, out);
}

bool CFormulaMgr::saveCustomFormulas()
{
    return mayWrite (userFile) && writeFormulas (userFile, false);
}

bool CFormulaMgr::saveSystemFormulas()       { return writeFormulas (systemFile, true); }

bool CFormulaMgr::saveCommonFormulas (sys::Written written)
{
    if (! mayWrite (commonFile))
        return false;
    // Gathered before writing, as the number of names goes ahead of them and a name must count
    // once.
    auto names = absentCommon;                       // their formulas may come back
    for (const auto& [name, formula] : formulas)
        if (formula->isCommon())
            names.insert (name);

    FormulaWriter out;
    out.number (std::int32_t (names.size()));
    for (const auto& name : names)
        out.text (name);
    out.number (endMark);
    return writeFile (commonFile, out, std::move (written));
}

bool CFormulaMgr::saveParameterFile()
{
    if (! mayWrite (parameterFile))
        return false;
    // Starting from the values of absent formulas carries them over into the new file. A formula
    // adds an entry only if at least one of its parameters has a value that is set.
    auto all = absentParameters;
    for (const auto& [name, formula] : formulas)
        for (const auto& one : formula->getParams())
            if (one.value > FormulaParam::unset)
                all[name][one.name] = one.value;

    FormulaWriter out;
    out.number (std::int32_t (all.size()));
    for (const auto& [name, values] : all)
    {
        out.text (name);
        out.number (std::int32_t (values.size()));
        for (const auto& [parameter, value] : values)
        {
            out.text (parameter);
            out.number (value);
        }
    }
    out.number (endMark);
    return writeFile (parameterFile, out);
}
