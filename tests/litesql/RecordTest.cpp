/*
 * Stores, changes, queries and deletes records in a new database file for each test of the
 * fixture. Records and select() find the database through KorvelDatabase::current, which the
 * fixture sets and clears again. update() inserts a new record and afterwards changes its row, so
 * many tests turn on what a record remembers: its row, and which fields were modified. The last
 * tests cover nested transactions and a full disk.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "db/user/KorvelDatabase.h"
#include "db/user/Message.h"
#include "db/user/TableSyncState.h"
#include "db/user/UserDeck.h"
#include "framework/core/Clock.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/FaultOf.h"

namespace {

using korveldb::KorvelDatabase;
using korveldb::Message;
using korveldb::TableSyncState;
using korveldb::UserDeck;
using litesql::select;

class RecordTest : public testing::Test {
protected:
    RecordTest() {
        KorvelDatabase::current =
            std::make_unique<KorvelDatabase>("sqlite3", "database=" + m_folder.path("korvel.db"));
        KorvelDatabase::current->create();
    }
    // This body runs before the members are destroyed, so the database is closed before its folder
    // goes.
    ~RecordTest() override { KorvelDatabase::current.reset(); }

    UserDeck add(int deckNo, int seqNo = 0) {
        UserDeck deck;
        deck.deckNo = deckNo;
        deck.seqNo = seqNo;
        // The record is new, so this inserts it. The returned copy knows its row and can be
        // updated or deleted.
        deck.update();
        return deck;
    }

    std::vector<int> deckNumbers(const litesql::DataSource<UserDeck>& decks) {
        std::vector<int> numbers;
        for (const UserDeck& deck : decks.all()) {
            numbers.push_back(deck.deckNo);
        }
        return numbers;
    }

    DeviceFolder m_folder;
};

TEST_F(RecordTest, comesBackAsItWasStored) {
    // The clock is held in microseconds; the record keeps seconds, so 1'700'000'000 is expected
    // below.
    Clock::hold(1'700'000'000'000'000);
    UserDeck deck;
    EXPECT_EQ(deck.selectedChildCharacterIndex, -1);
    // All 64 bits are set, more than SQLite's signed integers can hold as a positive number. The
    // value must survive both storing and the comparison in the query.
    deck.uniqueId = 0xFFFFFFFFFFFFFFFF;
    deck.needSync = true;
    deck.updateTimestamp = 4'000'000'000;  // after 2038
    deck.update();
    EXPECT_EQ(deck.id, 1);
    Clock::release();

    const UserDeck stored =
        select<UserDeck>(UserDeck::UniqueId == ~0ull && UserDeck::Type == "UserDeck").one();
    EXPECT_EQ(stored.uniqueId, 0xFFFFFFFFFFFFFFFF);
    EXPECT_TRUE(stored.needSync);
    EXPECT_EQ(stored.insertTimestamp->timeStamp(), 1'700'000'000);
    EXPECT_EQ(stored.updateTimestamp->timeStamp(), 4'000'000'000);
}

TEST_F(RecordTest, keepsAnyText) {
    // Quotes, wildcards, placeholders, a zero byte, a cut-off character and one of four bytes. The
    // length 3 is given because the string would otherwise end at the zero byte.
    const std::string texts[] = {"",
                                 "it's \"quoted\"",
                                 "'); DROP TABLE Message_; --",
                                 "% _ ? :a",
                                 std::string("a\0b", 3),
                                 "half \xE3\x81",
                                 "\xF0\x9F\x8F\xB4"};
    for (const std::string& text : texts) {
        Message message;
        message.messageBody = text;
        message.update();
        // The earlier texts are still in the table, so a single hit also shows that the comparison
        // is exact.
        const auto found = select<Message>(Message::MessageBody == text).all();
        ASSERT_EQ(found.size(), 1u) << text;
        EXPECT_EQ(found[0].messageBody.value(), text);
    }
}

TEST_F(RecordTest, writesOnlyWhatWasModified) {
    add(1);
    UserDeck first = select<UserDeck>().one();
    // Two copies of one row, each changing another field. If update() wrote all fields, the second
    // would put deckNo back to 1.
    UserDeck second = first;
    first.deckNo = 5;
    first.update();
    second.seqNo = 7;
    second.update();
    UserDeck stored = select<UserDeck>().one();
    EXPECT_EQ(stored.deckNo, 5);
    EXPECT_EQ(stored.seqNo, 7);
    stored.deckNo = 6;
    stored.update();
    // This copy still holds deckNo 5 from its earlier update, while the row has 6. Only seqNo may
    // be written now.
    first.seqNo = 8;
    first.update();
    EXPECT_EQ(select<UserDeck>().one().deckNo, 6) << "an update wrote what an earlier one had";
}

TEST_F(RecordTest, marksAFieldThatTakesAnotherRecordsField) {
    add(1);
    // The field of a record just stored is unmodified. If the assignment copied that mark along
    // with the number, the target's update would leave its row at 1.
    const UserDeck source = add(2);
    UserDeck target = select<UserDeck>(UserDeck::DeckNo == 1).one();
    target.deckNo = source.deckNo;
    target.update();
    EXPECT_EQ(deckNumbers(select<UserDeck>()), (std::vector{2, 2}));
}

TEST_F(RecordTest, takesOverTheRowOfAnAssignedRecord) {
    add(1);
    UserDeck deck;
    // The new record takes over the identity of the stored one, so the update changes that row
    // instead of adding a second.
    deck = select<UserDeck>().one();
    deck.deckNo = 3;
    deck.update();
    EXPECT_EQ(deckNumbers(select<UserDeck>()), (std::vector{3}));
}

TEST_F(RecordTest, deletesItsOwnRowAndCanBeStoredAgain) {
    UserDeck deck = add(1);
    add(2);
    // The changed id isn't stored, so del() must go by the row the record came from and spare the
    // other one.
    deck.id = 2;
    deck.del();
    EXPECT_EQ(deckNumbers(select<UserDeck>()), (std::vector{2}));
    deck.id = 9;
    // After the deletion the record counts as new and is inserted, under the id it was given.
    deck.update();
    EXPECT_EQ(select<UserDeck>(UserDeck::Id == 9).one().deckNo, 1);
    deck.id = 10;
    // Now it is stored, so a changed id moves its row; the count of 2 shows that no copy remains
    // under 9.
    deck.update();
    EXPECT_EQ(deckNumbers(select<UserDeck>(UserDeck::Id == 10)), (std::vector{1}));
    EXPECT_EQ(select<UserDeck>().count(), 2);
}

TEST_F(RecordTest, staysNewWhenItsRowIsRefused) {
    TableSyncState first;
    first.tableName = "User_";
    first.update();
    TableSyncState second;
    second.tableName = "User_";
    // The table takes a name only once. If the refused record counted as stored, the next update()
    // would look for a row that doesn't exist and Friend_ would be lost.
    EXPECT_THROW(second.update(), litesql::SQLError);
    second.tableName = "Friend_";
    second.update();
    EXPECT_EQ(select<TableSyncState>().count(), 2);
}

TEST_F(RecordTest, readsShortAndStrangeRows) {
    // The row is shorter than the record and its types don't fit. '12 men' gives its leading
    // number 12, 4294967297 is 2^32 + 1 and keeps 1 in 32 bits, and 'none' gives 0. Missing
    // columns get the values of a new record.
    litesql::Statement row(*KorvelDatabase::current,
                           "SELECT 7, NULL, '12 men', 4294967297, 'none'");
    ASSERT_TRUE(row.step());
    // Five seconds in microseconds, which the absent insertion time falls back to.
    Clock::hold(5'000'000);
    UserDeck deck(nullptr, row.row());
    Clock::release();
    EXPECT_EQ(deck.id, 7);
    EXPECT_EQ(deck.deckType, 12);
    EXPECT_EQ(deck.deckNo, 1);
    EXPECT_EQ(deck.seqNo, 0);
    EXPECT_EQ(deck.selectedChildCharacterIndex, -1);
    EXPECT_EQ(deck.insertTimestamp->timeStamp(), 5);
}

TEST_F(RecordTest, printsItsColumns) {
    TableSyncState state;
    state.tableName = "Friend_";
    state.lastSyncTimestamp = 12;
    std::ostringstream out;
    out << state;
    const std::string line(37, '-');
    EXPECT_EQ(out.str(), line + "\nid_ = 0\ntype_ = TableSyncState\ntableName_ = Friend_\n" +
                             "lastSyncTimestamp_ = 12\nlastSyncAppVersion_ = \nstate_ = 0\n" +
                             line + "\n");
}

TEST_F(RecordTest, answersQueries) {
    // The decks are stored as 3, 1, 2, 4, neither rising nor falling, so that a sorted answer can
    // be told from an unsorted one.
    for (const auto& [deckNo, seqNo] : {std::pair{3, 1}, {1, 2}, {2, 1}, {4, 2}}) {
        add(deckNo, seqNo);
    }
    const auto decks = [&](litesql::Expr condition = {}) {
        return select<UserDeck>(std::move(condition));
    };
    using U = UserDeck;
    // Sorted by seqNo and then by falling deckNo, the pairs give 3, 2 for seqNo 1 and 4, 1 for
    // seqNo 2. An empty list in in() matches nothing. Limit 2 after offset 1 takes 2, 3 out of 1,
    // 2, 3, 4, and an offset works without a limit too.
    const struct {
        litesql::DataSource<UserDeck> query;
        std::vector<int> expected;
    } cases[] = {
        {decks(), {3, 1, 2, 4}},
        {decks(U::DeckNo > 1 && U::DeckNo <= 3), {3, 2}},
        {decks(U::DeckNo < 2 || U::DeckNo >= 4), {1, 4}},
        {decks((U::DeckNo == 1 || U::DeckNo == 2) && U::SeqNo != 2), {2}},
        {decks(U::DeckNo.in(std::vector{4, 3, 9})), {3, 4}},
        {decks(U::DeckNo.in(std::vector<int>())), {}},
        {decks().orderBy(U::SeqNo).orderByDescending(U::DeckNo), {3, 2, 4, 1}},
        {decks().orderByDescending(U::SeqNo), {1, 4, 3, 2}},
        {decks().orderBy(U::DeckNo).limit(2).offset(1), {2, 3}},
        {decks().offset(3), {4}},
    };
    for (const auto& [query, expected] : cases) {
        EXPECT_EQ(deckNumbers(query), expected);
        // The count must respect limit and offset as the rows do: 2 for the limited query, not 4.
        EXPECT_EQ(query.count(), static_cast<int>(expected.size()));
        EXPECT_EQ(query.isExist(), !expected.empty());
        EXPECT_EQ(query.first().has_value(), !expected.empty());
    }
    EXPECT_THROW(decks(U::DeckNo == 8).one(), litesql::NotFound);

    // Decks 3 and 2 have seqNo 1 and go. Without a condition, as below, the whole table is
    // emptied.
    litesql::deleteFrom<UserDeck>(U::SeqNo == 1);
    EXPECT_EQ(deckNumbers(decks()), (std::vector{1, 4}));
    litesql::deleteFrom<UserDeck>();
    EXPECT_FALSE(decks().isExist());
}

TEST_F(RecordTest, readsTheSameTableInsideALoopOverIt) {
    add(1);
    add(2);
    int sum = 0;
    // The same query runs inside the loop, so the cursor needs a position of its own. Undisturbed,
    // the products add up to (1 + 2) * (1 + 2) = 9.
    auto outer = select<UserDeck>().cursor();
    while (const auto deck = outer.next()) {
        for (const UserDeck& other : select<UserDeck>().all()) {
            sum += deck->deckNo * other.deckNo;
        }
    }
    EXPECT_EQ(sum, 9);
}

// Without the fixture there is no current database. Queries then answer as if the table were
// empty, while storing and transactions throw.
TEST(ClosedDatabaseTest, hasNoRowsAndTakesNone) {
    const auto decks = select<UserDeck>(UserDeck::DeckNo == 1);
    EXPECT_TRUE(decks.all().empty());
    EXPECT_EQ(decks.count(), 0);
    EXPECT_FALSE(decks.isExist());
    EXPECT_THROW(decks.one(), litesql::NotFound);
    EXPECT_THROW(UserDeck().update(), litesql::DatabaseError);
    EXPECT_THROW(litesql::Transaction(nullptr), litesql::DatabaseError);
}

TEST_F(RecordTest, undoesAnAbandonedTransactionAndOnlyThatStep) {
    {
        litesql::Transaction lost(KorvelDatabase::current.get());
        // Without a commit, the end of the block undoes this row.
        add(1);
    }
    EXPECT_FALSE(select<UserDeck>().isExist());

    std::vector<int> undone;
    const auto addAndTell = [&](int deckNo) {
        add(deckNo);
        // The callback tells which additions were taken back, so the test can compare it with the
        // rows that are left.
        KorvelDatabase::current->whenUndone([&undone, deckNo] { undone.push_back(deckNo); });
    };
    addAndTell(1);  // for good
    litesql::Transaction outer(KorvelDatabase::current.get());
    addAndTell(2);
    {
        litesql::Transaction kept(KorvelDatabase::current.get());
        addAndTell(3);
        // An inner commit leaves the row subject to the outer transaction.
        kept.commit();
    }
    try {
        litesql::Transaction lost(KorvelDatabase::current.get());
        addAndTell(4);
        // The exception leaves the block before a commit, so deck 4 is undone alone; 2 and 3
        // belong to transactions that go on.
        throw std::runtime_error("");
    } catch (const std::runtime_error&) {
    }
    EXPECT_EQ(undone, std::vector{4});
    outer.commit();
    EXPECT_EQ(deckNumbers(select<UserDeck>()), (std::vector{1, 2, 3}));
    {
        litesql::Transaction all(KorvelDatabase::current.get());
        litesql::Transaction step(KorvelDatabase::current.get());
        addAndTell(5);
        // The step is committed but the one around it isn't, so deck 5 is undone after all.
        step.commit();
    }
    EXPECT_EQ(undone, (std::vector{4, 5})) << "with the transaction around it";
}

// Whoever swallows the error lets the others go on.
TEST_F(RecordTest, writesNothingMoreOnceAFullDiskHasUndoneTheTransaction) {
    constexpr int kMoreThanFits = 5000;
    KorvelDatabase::current->execute("PRAGMA max_page_count = 1");  // no smaller than it is
    const auto commitAll = [this] {
        litesql::Transaction all(KorvelDatabase::current.get());
        const auto fill = [this] {
            // The first decks may still fit into the existing pages, so the error comes after a
            // part has been written.
            for (int i = 0; i < kMoreThanFits; ++i) {
                add(i);
            }
        };
        EXPECT_THROW(fill(), litesql::SQLError);
        EXPECT_FALSE(select<UserDeck>().isExist());
        // With the transaction undone, a further record would be stored on its own and outlive the
        // rest, so it is refused, as is a nested transaction.
        EXPECT_THROW(add(1), litesql::SQLError);
        EXPECT_THROW(litesql::Transaction step(KorvelDatabase::current.get()), litesql::SQLError);
        // The commit must throw as well, or the caller would take the lost rows for stored.
        all.commit();
    };
    EXPECT_EQ(faultOf(commitAll), litesql::Fault::Passing) << "a part counts as the whole";
    KorvelDatabase::current->execute("PRAGMA max_page_count = 100000");
    // Writing works again after the failed transaction has ended, and this deck is the only one in
    // the table.
    add(1);
    EXPECT_EQ(deckNumbers(select<UserDeck>()), std::vector{1});
}

}  // namespace
