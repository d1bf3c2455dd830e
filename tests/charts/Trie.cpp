/*
 * Checks the index that leads from names to ids: lookup with a limit, order, removal, and saving
 * and merging of files. The helper save() turns a trie into bytes, so that whole structures can be
 * compared.
 */
#include "charts/ChartFolder.h"
#include "foundation/files/ByteWriter.h"

using testing::ElementsAre;
using testing::IsEmpty;

static std::string save(const Trie& trie) {
    ByteWriter out;
    trie.save(out);
    return out.getBytes();
}

TEST(Trie, GivesOnlyExactMatchesAboveTheLimit) {
    Trie trie;
    trie.insert("ABC", 2);
    trie.insert("AB", 1);
    EXPECT_THAT(trie.getMatching("AB", 2), ElementsAre(1, 2));
    EXPECT_THAT(trie.getMatching("", 2), ElementsAre(1, 2));
    // Two ids begin with "AB", more than the limit of 1, so only those of the exact name are left.
    EXPECT_THAT(trie.getMatching("AB", 1), ElementsAre(1));
    EXPECT_THAT(trie.getMatching("A", 1), IsEmpty());
    EXPECT_THAT(trie.getMatching("ABD", 100), IsEmpty());
    EXPECT_TRUE(trie.isElement("AB"));
    EXPECT_FALSE(trie.isElement("A"));
}

TEST(Trie, ListsInTheOrderOfUnsignedBytes) {
    Trie trie;
    int id = 0;
    for (const char* name : {"\xC3\x84", "Z", "2", "100", "1", "10", "Z"}) trie.insert(name, id++);
    EXPECT_THAT(trie.createIdentifierList("_"), ElementsAre("_1", "_10", "_100", "_2", "_Z", "_\xC3\x84"));
    // Ids are places in the list above; "Z" stands there twice, as 1 and 6.
    EXPECT_THAT(trie.getAllElements(), ElementsAre(4, 5, 3, 2, 1, 6, 0));
}

TEST(Trie, RemovesNamesButKeepsItsCounts) {
    Trie trie;
    for (const char* name : {"X", "X", "XY"}) trie.insert(name, 5);
    trie.insert("X", 6);
    // Takes 5 from all its places; the result tells whether the trie is empty now.
    EXPECT_FALSE(trie.removeElement(5));
    EXPECT_THAT(trie.getAllElements(), ElementsAre(6));
    EXPECT_TRUE(trie.removeElement(6));
    EXPECT_EQ(save(trie), fromHex("00000000 04000000 00000000"));
}

// A record holds the number of children, then for each its byte and its record, then the count of
// insertions at or below it, and last its own ids with their number. A has the count 3 but one id.
TEST(Trie, IsSavedAndMergedAsNestedRecords) {
    // A with the id 1, AB with 2 and 3
    const std::string bytes = fromHex(
        "01000000 41  01000000 42  00000000 02000000 02000000 02000000 03000000  03000000 01000000 01000000"
        "03000000 00000000");
    Trie trie;
    trie.insert("AB", 2);
    trie.insert("A", 1);
    trie.insert("AB", 3);
    EXPECT_EQ(save(trie), bytes);

    struct Add100 : IIndexCorrectionCallback {
        int OnIndexCorrect(int index) const override { return index + 100; }
    } const correction;
    const TemporaryFolder folder;
    writeBytes(folder.path("names"), bytes);
    EXPECT_TRUE(trie.mergeLoad(folder.path("names"), &correction));
    // A missing file counts as success and adds nothing.
    EXPECT_TRUE(trie.mergeLoad(folder.path("missing"), &correction));
    EXPECT_THAT(trie.getMatching("A", 6), ElementsAre(1, 101, 2, 3, 102, 103));
    EXPECT_THAT(trie.getMatching("A", 5), ElementsAre(1, 101));
}

TEST(Trie, ReadsFilesLargerThanItsWindow) {
    Trie trie;
    for (int i = 0; i < 80'000; ++i) {
        trie.insert(std::to_string(i), i);
        // This node gets 80,001 ids, or 320,004 bytes.
        trie.insert("5", i);  // one node that outlasts the window's margin
    }
    const std::string bytes = save(trie);
    const TemporaryFolder folder;
    writeBytes(folder.path("names"), bytes);
    Trie whole;
    EXPECT_TRUE(whole.mergeLoad(folder.path("names"), nullptr));
    EXPECT_TRUE(save(whole) == bytes);

    // What was read before the cut stays in the trie.
    writeBytes(folder.path("names"), bytes.substr(0, 1'000'001));
    Trie cut;
    EXPECT_FALSE(cut.mergeLoad(folder.path("names"), nullptr));
    EXPECT_THAT(cut.getMatching("12345", 100), ElementsAre(12345));
    EXPECT_THAT(cut.getMatching("", 100), IsEmpty());  // the limit still holds
}

TEST(Trie, RefusesEndlessNesting) {
    std::string bytes;
    // The explicit length keeps the zero bytes.
    for (int i = 0; i < 200'000; ++i) bytes.append("\1\0\0\0A", 5);
    const TemporaryFolder folder;
    writeBytes(folder.path("names"), bytes);
    EXPECT_FALSE(Trie().mergeLoad(folder.path("names"), nullptr));
}
