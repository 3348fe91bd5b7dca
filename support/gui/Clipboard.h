#pragma once

namespace sys::gui {

// From now on a paste takes what the user copied last, or nothing. The framework would take what is merely selected somewhere when the
// other program answers slowly, and of that the terminal may still hold an older copy. After its start; message thread.
void pasteOnlyWhatWasCopied();

}
