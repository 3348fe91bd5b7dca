#pragma once

// Writes what the user made and set, on one thread of its own: whoever saves never waits for a disk. Any thread may call.

#include <sys/types.h>

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <system_error>

namespace sys {

// Called once, on the writer's thread, after the first try to write. Without an error the content is on the disk.
using Written = std::function<void (std::error_code)>;

// Files are written in the order asked; a newer content takes the place of one that still waits. What cannot be written goes
// on waiting and is tried again while the program runs, and the user is told. `readFile` gives what waits. A file saved here is
// always saved here.
void writeLater (const std::filesystem::path&, std::string content, Written = {}, mode_t newMode = 0644);
void removeLater (const std::filesystem::path&, Written = {});

// Hands over what a file of the user's holds, if anything. A damaged one (`take` gives false) is put aside. False: it cannot be
// read, and must not be written over. The user is told of both, and by `what` which of his things are missing.
bool readKept (const std::filesystem::path&, const std::string& what, const std::function<bool (const std::string&)>& take);

// What is kept in another way and could not be written counts as unsaved, too; without an error it is written now.
void setUnsaved (const void* keeper, std::error_code);

std::error_code whyUnsaved();                       // of the last try of what still waits; without an error, nothing has failed. Doesn't wait
bool finishWriting();                               // every end of the program waits here; false: something could not be written
bool isWriting() noexcept;                          // also for the handler of a crash, where nothing else may be called

using WaitingContent = std::shared_ptr<const std::optional<std::string>>;
WaitingContent waitingContent (const std::filesystem::path&);      // null: nothing waits for this file; none: it is to go

}
