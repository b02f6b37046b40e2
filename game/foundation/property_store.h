// QXPropertyStore: the saved state. One enciphered file in the persistent folder and a backup beside it.
//
// Save empties the list, raises "OnPropertyStoreSave" with it so that everybody writes their values, and writes the
// files; a property that nobody writes is not kept. Load reads the newest usable file and raises "OnPropertyStoreLoad",
// always, with an empty list when there is nothing to read.
//
// What a player owns outlives whatever happens to the files:
// - A digest behind the ciphertext tells a damaged file, and the backup serves.
// - Files that exist and aren't usable are told in the log and moved aside before the first save. One that can't even
//   be opened is left alone in this start.
// - A listener that fails is told in the log and keeps nobody else from loading or saving. What it would have saved
//   keeps the value of the last file.
#pragma once
#include "engine/base/bytes.h"
#include "game/foundation/property_list.h"

namespace Krell::QXPropertyStore {

inline constexpr const char* PropertyStore_SaveEvent = "OnPropertyStoreSave";
inline constexpr const char* PropertyStore_LoadEvent = "OnPropertyStoreLoad";

enum class State { None, Loading, Saving, Reset };
ENUM(State, None, Loading, Saving, Reset)
enum class FileType { Primary, Backup };

QXPropertyList& ActiveProperties();
State CurrentState();
bool CanSave();        // a save asked for now would be carried out
bool LastSaveFailed(); // the disk is full, or nothing may be written there

// The passphrase from which the key of the file is derived; at least 10 bytes. A file written under one can't be read
// under another.
std::string Key();
void SetKey(const std::string& passphrase);

// Dropped while another operation is under way. Also dropped, with an error in the log, when there is a saved state
// that this process has neither loaded nor written: the empty values of a game that is still starting must not replace
// it.
void Save();
void Load();
void Reset(); // everybody takes their defaults; the files stay as they are
// An operation that ended by an exception blocks the later ones until this is called; the profile does it each frame.
void ResetState();

// Who knows what the values mean may refuse a list, with a reason: the other file is tried then. Empty: it will do.
// When neither will do, the first one that can be read at all is handed out.
using Check = std::function<std::string(const QXPropertyList&)>;
void SetCheck(Check check);

void DebugWipeSaveFile();
std::string GetSaveFileAsWholeString(); // throws when there is none
std::string GetFilePath(FileType type);

// The file's content for a list, and back; false when it is not usable. For tools and tests.
Bytes ToFile(const QXPropertyList& properties);
bool FromFile(ByteView file, QXPropertyList& properties, std::string* reason = nullptr);

} // namespace Krell::QXPropertyStore
