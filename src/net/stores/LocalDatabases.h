#pragma once

#include <string>

// The SQLite files on the device: the player's data, the device's own, and ten of master data.
// Open databases are found as `current` of their class. All lie under the encrypting file layer.
// Only the main thread opens and uses them; the master databases may be opened by another thread
// while nobody asks them.
namespace LocalDatabases {

enum class Opening {
    Open,
    Missing,  // there is no file yet
    Damaged,  // the file can't be used any more
    Failed,   // this time; the file may be whole
};

// Leave a database alone that is open already.
Opening openDatabase();
Opening openDeviceDatabase();
bool isDeviceDatabaseExist();

// Whether the phone's memory can't give back the player's file any more. A read may fail for a
// moment, so that is known only when one fails again some seconds later. Ask after a fault.
bool isDatabaseLost();

// Make the file with all its tables; false when that failed.
bool createDatabase();
bool createDeviceDatabase();

// Empty a database. A file that can't be emptied is replaced and kept under another name. With the
// player's data go the settings of both key-value stores.
bool reCreateDatabase();
bool reCreateDeviceDatabase();

// Opens what lies among the resources. A missing file reads as empty tables; a damaged one is
// deleted, so that it is fetched again.
void openMasterDatabase();
// Whether the last opening brought one of the files to a newer schema.
bool masterDatabaseUpgraded();
// All of them.
bool isMasterDatabaseOpen();
// Closes and removes the files.
void deleteMasterDatabase();
// Empty files below the cache root, for a device that has no resources yet.
bool createMasterDatabase();

std::string getDatabasePath();
std::string getDeviceDatabasePath();
// How litesql opens a file under the encrypting layer.
std::string createDBParam(const std::string& path);

}  // namespace LocalDatabases
