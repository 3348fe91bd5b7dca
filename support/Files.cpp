#include "sys/Files.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <mutex>

#include "sys/Log.h"
#include "sys/Text.h"
#include "sys/Writer.h"

namespace sys {

// The system's file dialog changes the working folder while it is open; paths must not follow it.
static fs::path& entered()
{
    static fs::path folder;
    return folder;
}

void enterProgramFolder()
{
    std::error_code error;
    const auto program = fs::read_symlink ("/proc/self/exe", error);
    if (! error)
        fs::current_path (program.parent_path(), error);
    if (! error)
        entered() = program.parent_path();
}

fs::path programFile (std::string_view name)
{
    std::string plain (name);
    std::replace (plain.begin(), plain.end(), '\\', '/');
    while (plain.starts_with ("./") || plain.starts_with ("/"))
        plain.erase (0, plain[0] == '/' ? 1 : 2);
    if (plain.ends_with (".exe"))
        plain.resize (plain.size() - 4);
    std::error_code error;
    return (entered().empty() ? fs::current_path (error) : entered()) / plain;
}

static bool isHex (char c)  { return std::isxdigit (static_cast<unsigned char> (c)) != 0; }

std::string pathPart (std::string_view name)
{
    std::string part;
    const bool onlyDots = name == "." || name == "..";
    for (std::size_t i = 0; i < name.size(); ++i)
    {
        const auto c = static_cast<unsigned char> (name[i]);
        // A "%" that already looks encoded is encoded again, so that two names never share a path.
        const bool looksEncoded = c == '%' && i + 2 < name.size() && isHex (name[i + 1]) && isHex (name[i + 2]);
        if (c < 0x20 || c == 0x7f || c == '/' || c == '\\' || looksEncoded || onlyDots)
        {
            char code[4];
            std::snprintf (code, sizeof code, "%%%02X", static_cast<unsigned> (c));
            part += code;
        }
        else
            part += name[i];
    }
    return part;
}

fs::path userFolder (const std::string& user)
{
    auto folder = programFile ("UserCustom");
    if (! user.empty())
        folder /= pathPart (user);
    makeFolder (folder);
    return folder;
}

void keepPrivate (std::string_view name)
{
    const auto folder = programFile (name);
    makeFolder (folder);
    std::error_code error;
    fs::permissions (folder, fs::perms::owner_all, error);
}

static std::error_code failure()  { return { errno, std::generic_category() }; }
static fs::path folderOf (const fs::path& file)  { return file.has_parent_path() ? file.parent_path() : fs::path ("."); }

void passToOwner (const fs::path& made, const fs::path& of)
{
    struct stat owner {};
    if (geteuid() == 0 && ::stat (of.c_str(), &owner) == 0 && ::lchown (made.c_str(), owner.st_uid, owner.st_gid) != 0)
        logError ("belongs to the administrator now: " + made.string());
}

std::error_code makeFolder (const fs::path& path, mode_t newMode)
{
    std::error_code error;
    if (fs::is_directory (path, error))
        return {};
    const auto parent = folderOf (path);
    if (parent != path && (error = makeFolder (parent, newMode)))
        return error;
    if (::mkdir (path.c_str(), newMode) == 0)
        passToOwner (path, parent);
    else if (errno != EEXIST)
        return failure();
    return fs::is_directory (path, error) ? std::error_code() : std::make_error_code (std::errc::not_a_directory);
}

std::error_code tryPlace (const fs::path& file)
{
    const auto folder = folderOf (file);
    if (const auto error = makeFolder (folder, 0700))
        return error;
    const bool isFree = ::access (folder.c_str(), W_OK | X_OK) == 0 && (::access (file.c_str(), R_OK | W_OK) == 0 || errno == ENOENT);
    return isFree ? std::error_code() : failure();
}

static bool writeAll (int file, std::string_view bytes)
{
    while (! bytes.empty())
    {
        const auto written = ::write (file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        bytes.remove_prefix (static_cast<std::size_t> (written));
    }
    return true;
}

constexpr std::string_view beside = ".new-";

// A new file beside `path` with this content. It stays only when it was written whole; then `name` is its name.
static std::error_code writeBeside (const fs::path& path, std::string_view bytes, mode_t mode, std::string& name)
{
    name = path.string().append (beside) + "XXXXXX";
    const int file = ::mkostemp (name.data(), O_CLOEXEC);
    if (file < 0)
        return failure();
    std::error_code error;
    if (! writeAll (file, bytes) || ::fchmod (file, mode) != 0 || ::fdatasync (file) != 0)
        error = failure();
    if (::close (file) != 0 && ! error)
        error = failure();
    if (error)
        ::unlink (name.c_str());
    return error;
}

// The new name, too, has to be there after a power cut.
static void syncFolder (const fs::path& path)
{
    if (const int folder = ::open (path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); folder >= 0)
    {
        ::fsync (folder);
        ::close (folder);
    }
}

NextContent::NextContent (const fs::path& path, std::string_view bytes, mode_t newMode)
{
    target = fs::is_symlink (path, error) ? fs::weakly_canonical (path, error) : path;
    const auto folder = folderOf (target);
    if ((error = makeFolder (folder)))
        return;

    struct stat before {};
    const bool isNew = ::stat (target.c_str(), &before) != 0;
    if ((error = writeBeside (target, bytes, isNew ? newMode : before.st_mode & 07777, written)))
        return;
    passToOwner (written, isNew ? folder : target);
}

NextContent::~NextContent()
{
    if (! error && ! isInPlace)
        ::unlink (written.c_str());
}

std::error_code NextContent::takePlace()
{
    if (error)
        return error;
    if (::rename (written.c_str(), target.c_str()) != 0)
        return failure();
    isInPlace = true;
    syncFolder (folderOf (target));
    return {};
}

bool replaceFile (const fs::path& path, std::string_view bytes, mode_t newMode, std::error_code* why)
{
    const auto error = NextContent (path, bytes, newMode).takePlace();
    if (why != nullptr)
        *why = error;
    return ! error;
}

static std::error_code read (const fs::path& path, std::string& content)
{
    const int file = ::open (path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return failure();
    char block[65536];
    ssize_t count = 0;
    while ((count = ::read (file, block, sizeof block)) > 0 || (count < 0 && errno == EINTR))
        if (count > 0)
            content.append (block, static_cast<std::size_t> (count));
    const auto error = count < 0 ? failure() : std::error_code();
    ::close (file);
    return error;
}

std::optional<std::string> readFile (const fs::path& path, std::error_code* why)
{
    if (why != nullptr)
        why->clear();
    if (const auto waiting = waitingContent (path))
        return *waiting;
    std::string content;
    const auto error = read (path, content);
    if (! error)
        return content;
    if (why != nullptr && error != std::errc::no_such_file_or_directory && error != std::errc::not_a_directory)
        *why = error;
    return {};
}

std::string reasonText (std::error_code why)
{
    static const std::map<std::errc, std::string> reasons {
        { std::errc::no_space_on_device, "磁盘已满" }, { std::errc::file_too_large, "磁盘已满" },
        { std::errc::permission_denied, "没有权限" }, { std::errc::operation_not_permitted, "没有权限" },
        { std::errc::read_only_file_system, "磁盘为只读" }, { std::errc::io_error, "磁盘读写错误" },
        { std::errc::not_a_directory, "有同名的文件" } };
    const auto known = reasons.find (static_cast<std::errc> (why.value()));
    return known != reasons.end() ? known->second : why.value() == EDQUOT ? "磁盘配额已用完" : "系统错误（代码" + std::to_string (why.value()) + "）";
}

// Network file systems cannot refuse to replace a file: there the name is looked at before.
static bool renameToFree (const std::string& from, const std::string& to)
{
    if (::renameat2 (AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0)
        return true;
    if (errno != EINVAL)
        return false;
    struct stat there {};
    if (::lstat (to.c_str(), &there) == 0)
        errno = EEXIST;
    else if (errno == ENOENT)
        return ::rename (from.c_str(), to.c_str()) == 0;
    return false;
}

bool setAside (const fs::path& path)
{
    for (int number = 1; number < 1000; ++number)
    {
        const auto aside = path.string() + ".damaged" + (number == 1 ? "" : std::to_string (number));
        if (renameToFree (path.string(), aside))
        {
            logError ("unreadable file kept as " + fs::path (aside).filename().string());
            return true;
        }
        if (errno != EEXIST)
            break;
    }
    return false;
}

void removeLeftovers (const fs::path& folder)
{
    std::error_code error;
    const auto now = ::time (nullptr);
    for (fs::recursive_directory_iterator entry (folder, fs::directory_options::skip_permission_denied, error), end; ! error && entry != end; entry.increment (error))
    {
        const auto name = entry->path().filename().string();
        const auto mark = name.rfind (beside);
        const auto rest = mark == name.npos ? std::string() : name.substr (mark + beside.size());
        struct stat file {};
        if (rest.size() == 6 && std::all_of (rest.begin(), rest.end(), [] (unsigned char c) { return std::isalnum (c); })     // "plan.new-1.xlsx" is the user's
            && ::lstat (entry->path().c_str(), &file) == 0 && S_ISREG (file.st_mode) && file.st_mtime < now)
            ::unlink (entry->path().c_str());
    }
}

// Secrets: 12 random bytes, 16 bytes of check, the cipher text; all as hex digits.

static constexpr std::size_t keySize = 32, nonceSize = 12, checkSize = 16;

static std::string randomBytes (std::size_t count)
{
    std::string bytes (count, 0);
    return RAND_bytes (reinterpret_cast<unsigned char*> (bytes.data()), static_cast<int> (count)) == 1 ? bytes : std::string();
}

// This installation's own key; made on first use. Empty when it cannot be kept.
static std::string localKey (bool make)
{
    static std::mutex lock;
    const std::lock_guard guard (lock);
    const auto path = userFolder ({}) / "local.key";
    const auto stored = readFile (path);
    if (stored && stored->size() == keySize)
        return *stored;
    if (! make || (stored && ! setAside (path)))
        return {};
    const auto key = randomBytes (keySize);
    std::string written;
    if (key.empty() || writeBeside (path, key, 0600, written))
        return {};
    ::link (written.c_str(), path.c_str()) == 0 || errno == EEXIST;     // another program may have been first
    ::unlink (written.c_str());
    const auto kept = readFile (path);
    return kept && kept->size() == keySize ? *kept : std::string();
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype (&EVP_CIPHER_CTX_free)>;
static const unsigned char* raw (std::string_view s)  { return reinterpret_cast<const unsigned char*> (s.data()); }
static unsigned char* raw (std::string& s)            { return reinterpret_cast<unsigned char*> (s.data()); }

std::string protect (std::string_view secret)
{
    const auto key = localKey (true), nonce = randomBytes (nonceSize);
    std::string check (checkSize, 0), hidden (secret.size(), 0);
    const Cipher cipher (EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    if (key.empty() || nonce.empty() || cipher == nullptr
        || EVP_EncryptInit_ex (cipher.get(), EVP_aes_256_gcm(), nullptr, raw (key), raw (nonce)) != 1
        || EVP_EncryptUpdate (cipher.get(), raw (hidden), &length, raw (secret), static_cast<int> (secret.size())) != 1
        || EVP_EncryptFinal_ex (cipher.get(), raw (hidden) + length, &length) != 1
        || EVP_CIPHER_CTX_ctrl (cipher.get(), EVP_CTRL_GCM_GET_TAG, checkSize, check.data()) != 1)
        return {};
    return toHex (nonce + check + hidden);
}

std::optional<std::string> unprotect (std::string_view text)
{
    const auto bytes = fromHex (text);
    if (bytes.size() * 2 != text.size() || bytes.size() < nonceSize + checkSize)
        return {};
    const auto key = localKey (false);
    std::string check = bytes.substr (nonceSize, checkSize);
    const auto hidden = std::string_view (bytes).substr (nonceSize + checkSize);
    std::string secret (hidden.size(), 0);
    const Cipher cipher (EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    if (key.empty() || cipher == nullptr
        || EVP_DecryptInit_ex (cipher.get(), EVP_aes_256_gcm(), nullptr, raw (key), raw (bytes)) != 1
        || EVP_DecryptUpdate (cipher.get(), raw (secret), &length, raw (hidden), static_cast<int> (hidden.size())) != 1
        || EVP_CIPHER_CTX_ctrl (cipher.get(), EVP_CTRL_GCM_SET_TAG, checkSize, check.data()) != 1
        || EVP_DecryptFinal_ex (cipher.get(), raw (secret) + length, &length) != 1)
        return {};
    return secret;
}

// A shipped file, read once. While it cannot be read, the next call tries again.
template <class Content, class Parse>
static const Content& shipped (const char* name, Parse parse)
{
    static std::mutex lock;
    static std::map<fs::path, Content> contents;
    static const Content nothing;
    const std::lock_guard guard (lock);
    const auto path = programFile (name);
    if (const auto known = contents.find (path); known != contents.end())
        return known->second;
    const auto text = readFile (path);
    return text ? contents.emplace (path, parse (*text)).first->second : nothing;
}

static std::string_view trimmed (std::string_view text)
{
    const auto first = text.find_first_not_of (" \t\r\n");
    return first == text.npos ? std::string_view() : text.substr (first, text.find_last_not_of (" \t\r\n") - first + 1);
}

static BrokerChannel parseChannel (std::string_view text)
{
    std::map<std::string, std::string> values;
    std::string section;
    if (text.starts_with ("\xef\xbb\xbf"))
        text.remove_prefix (3);
    while (! text.empty())
    {
        const auto end = std::min (text.find ('\n'), text.size());
        const auto line = trimmed (text.substr (0, end));
        text.remove_prefix (std::min (end + 1, text.size()));
        if (const auto equals = line.find ('='); line.starts_with ('[') && line.ends_with (']'))
            section = trimmed (line.substr (1, line.size() - 2));
        else if (equals != line.npos && line[0] != ';' && line[0] != '#')
            values[section + "/" + std::string (trimmed (line.substr (0, equals)))] = trimmed (line.substr (equals + 1));
    }
    return { values["quanshang/id"], values["quanshang/flag"], fromGbk (values["quanshang/name"]),
             std::atoi (values["run/first"].c_str()) };
}

const BrokerChannel& brokerChannel()
{
    return shipped<BrokerChannel> ("channel.ini", parseChannel);
}

// The settings file is one JSON object. Texts are given as they read, all else as the JSON that stands there.

static std::string jsonText (std::string_view json, std::size_t& at)     // `at`: on the opening quote; then behind the closing one
{
    std::string text;
    for (++at; at < json.size() && json[at] != '"'; ++at)
    {
        if (json[at] != '\\' || at + 1 >= json.size())
        {
            text += json[at];
            continue;
        }
        switch (const char c = json[++at])
        {
            case 'n': text += '\n'; break;
            case 't': text += '\t'; break;
            case 'r': text += '\r'; break;
            default:  text += c; break;
        }
    }
    ++at;
    return text;
}

static std::size_t jsonEnd (std::string_view json, std::size_t at)       // behind the value that starts at `at`
{
    int depth = 0;
    while (at < json.size())
    {
        const char c = json[at];
        if (c == '"')
        {
            jsonText (json, at);
            continue;
        }
        if (depth == 0 && (c == ',' || c == '}'))
            break;
        depth += (c == '{' || c == '[') - (c == '}' || c == ']');
        ++at;
    }
    return at;
}

static std::map<std::string, std::string, std::less<>> parseSettings (std::string_view json)
{
    std::map<std::string, std::string, std::less<>> settings;
    auto at = json.find ('{');
    while (at < json.size() && (at = json.find ('"', at)) != json.npos)
    {
        const auto name = jsonText (json, at);
        at = json.find_first_not_of (" \t\r\n:", at);
        if (at == json.npos)
            break;
        const auto end = jsonEnd (json, at);
        if (json[at] == '"')
            settings[name] = jsonText (json, at);
        else
            settings[name] = trimmed (json.substr (at, end - at));
        at = end;
    }
    return settings;
}

const std::string& setting (std::string_view name)
{
    static const std::string missing;
    const auto& all = shipped<std::map<std::string, std::string, std::less<>>> ("system/settings.json", parseSettings);
    const auto found = all.find (name);
    return found == all.end() ? missing : found->second;
}

}
