// QXPropertyStore: the saved state. One enciphered file in the persistent folder and a backup beside it.
//
// Save empties the list, raises "OnPropertyStoreSave" with it so that everybody writes their values, and writes the
// files; a property that nobody writes is not kept. Load reads the newest usable file and raises "OnPropertyStoreLoad",
// always, with an empty list when there is nothing to read.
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
bool CanSave(); // a save asked for now would be carried out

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

void DebugWipeSaveFile();
std::string GetSaveFileAsWholeString(); // throws when there is none
std::string GetFilePath(FileType type);

// The file's content for a list, and back; none when it is not usable. For tools and tests.
Bytes ToFile(const QXPropertyList& properties);
bool FromFile(ByteView file, QXPropertyList& properties);

} // namespace Krell::QXPropertyStore
