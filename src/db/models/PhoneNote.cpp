/*
 * Runs a write and turns a litesql fault into a log line and false, unless a transaction was
 * already open.
 */
#include "db/models/PhoneNote.h"

#include "db/user/KorvelDatabase.h"
#include "framework/core/Log.h"
#include "litesql/Errors.h"
#include "litesql/Transaction.h"

bool keepNote(const std::function<void()>& write) {
    const bool isPart = litesql::Transaction::isUnderWay(korveldb::KorvelDatabase::current.get());
    try {
        write();
        return true;
    } catch (const litesql::Except& fault) {
        // Swallowed here, the fault could let the outer transaction commit without this write.
        if (isPart) {
            throw;
        }
        logMessage(LogLevel::Error, "PhoneNote", "%s", fault.what());
        return false;
    }
}
