/*
 * Asks the server which master data tables it has, keeps their containers as files and loads them
 * into the databases. A type name ties the steps together: it picks the table, names the file and
 * completes the download address. The steps don't call one another, except that import() reads
 * what save() has kept. Nothing is remembered between calls but the files themselves.
 */
#include "resources/MasterDataDelivery.h"

#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/LussetKey.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "litesql/Errors.h"
#include "litesql/Transaction.h"
#include "net/http/ServerCall.h"
#include "resources/ContainerStore.h"
#include "resources/MasterDataTypes.h"

namespace {

std::string folder() {
    return ContainerStore::folder(KorvelCommon::m_master_cache_dir);
}

std::string fileOf(const std::string& type) {
    return type + ".nty";
}

}  // namespace

void MasterDataDelivery::check(RZHttpAgent& agent, const Checked& done) {
    // Both callbacks share this vector, because it is filled while the reply is read and handed on
    // only afterwards. It stays empty when no reply was read.
    const auto entries = std::make_shared<std::vector<Entry>>();
    const auto read = [entries](const JsonTree& reply) {
        const ServerObject members(reply);
        const std::string address = members.text("master_data_uri");
        for (const yajl_val item : members.items("master_data")) {
            const ServerObject entry(item);
            const std::string type = entry.text("type");
            // The type "skill" gives an address ending in "/skill.nty", while a type without a
            // table is dropped here.
            if (findMasterDataType(type)) {
                entries->push_back({type, address + "/" + fileOf(type), entry.time("updated_at"),
                                    entry.integer("count")});
            }
        }
    };
    callServer(
        agent, {.path = "/resources/master_data_updates.json"}, read,
        [entries, done](RZHttpAgent& same, ASYNC_RESULT result) { done(same, result, *entries); });
}

bool MasterDataDelivery::save(const std::string& type, std::string_view container) {
    return findMasterDataType(type) && ContainerStore::save(folder(), fileOf(type), container);
}

JsonTree MasterDataDelivery::read(const std::string& type) {
    const lussetBase::Data::LT159::LussetKey key(KorvelCommon::m_res_enc_key);
    std::string text;
    // The type is checked before it becomes part of a path, so only names from the table of types
    // reach the file system.
    if (!findMasterDataType(type) || lussetBase::util::LTFileDecoder::extractToMemory(
                                         &key, folder() + fileOf(type), text, 0) < 0) {
        return {};
    }
    return JsonTree(text);
}

bool MasterDataDelivery::import(const std::string& type) {
    const MasterDataType* table = findMasterDataType(type);
    const JsonTree rows = read(type);
    // This also covers an unknown type: read() then returns an empty tree, which is no array, so
    // the null table is never used.
    if (!YAJL_IS_ARRAY(rows) || !table->getDatabase()) {
        return false;
    }
    try {
        litesql::Transaction transaction(table->getDatabase());
        // The old rows are deleted inside the transaction. Leaving before commit(), through a
        // refused row or an exception, brings them back.
        table->clear();
        for (const yajl_val row : arrayItems(rows)) {
            if (!table->importRow(row)) {
                return false;
            }
        }
        transaction.commit();
        return true;
    } catch (const litesql::Except& error) {
        logMessage(LogLevel::Error, "MasterDataDelivery", "%s: %s", type.c_str(), error.what());
        return false;
    }
}

void MasterDataDelivery::removeAll() {
    ContainerStore::removeFolder(folder());
}
