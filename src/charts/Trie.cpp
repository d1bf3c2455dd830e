/*
 * Stores ids under byte strings in a tree whose nodes and id entries lie in two deques and link to
 * each other by position. insert() and mergeLoad() both grow it through findOrAddChild() and
 * addId(), and both raise subtreeCount, by which getMatching() chooses between a whole subtree and
 * a single node. Siblings stay sorted by key, which gives every listing its order. Removal only
 * unlinks: the deques never shrink and the counts never fall. saveNode() writes the record that
 * Merger reads, so the two must change together.
 */
#include "charts/Trie.h"

#include <algorithm>

#include "charts/IIndexCorrectionCallback.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/files/PartialFile.h"

/// Reads a saved tree into a Trie. A node's record is: the count of children, each child's key byte and
/// record, the subtree count, the count of ids, the ids. Numbers are little-endian int32.
class Trie::Merger {
public:
    Merger(Trie& trie, const std::string& path, const IIndexCorrectionCallback* callback)
        : trie_(trie), file_(path, windowSize, refillThreshold), callback_(callback) {}

    bool run() {
        // When good() is false nothing is read and ok_ stays true, so run() still reports success.
        if (file_.good()) mergeNode(root, 0);
        return ok_;
    }

private:
    static constexpr std::uint32_t windowSize = 1'000'000;
    static constexpr std::uint32_t refillThreshold = 250'000;
    static constexpr int maxChildren = 256;
    static constexpr int maxNameLength = 4096;  // bounds the recursion

    /// Returns how many ids were added.
    std::int64_t mergeNode(Place node, int depth) {
        std::int64_t added = 0;
        const int childCount = readCount();
        // Clearing ok_ ends the whole run: readCount() yields 0 from then on, so each level on the
        // way back up skips its loops.
        if (childCount > maxChildren || depth > maxNameLength) ok_ = false;
        for (int i = 0; ok_ && i < childCount; ++i) {
            const auto key = read<std::uint8_t>();
            // A child that exists already is reused, which is what merges the two trees. The key
            // is checked first, so a failed read adds no node.
            if (ok_) added += mergeNode(trie_.findOrAddChild(node, key), depth + 1);
        }

        const int storedCount = readCount();
        // A count larger than what the file holds ends at the first failed read. The break also
        // skips ++added, so only ids that were really entered are counted.
        for (int left = readCount(); left > 0; --left, ++added) {
            const auto id = read<std::int32_t>();
            if (!ok_) break;
            trie_.addId(node, callback_ ? callback_->OnIndexCorrect(id) : id);
        }

        // Above the damage the stored counts are out of reach, yet searches rely on them for their limit.
        std::int32_t& count = trie_.nodes_[node].subtreeCount;
        // The sum is formed in 64 bits and then capped. With 5 counted before and 3 stored it
        // becomes 8; if the damage came after 2 added ids, it becomes 7.
        count =
            static_cast<std::int32_t>(std::min<std::int64_t>(count + (ok_ ? storedCount : added), INT32_MAX));
        return added;
    }

    // A negative count is damage. After any failure the result is 0, so callers can loop on it
    // without a check of their own.
    int readCount() {
        const auto count = read<std::int32_t>();
        if (count < 0) ok_ = false;
        return ok_ ? count : 0;
    }

    template <class Number>
    Number read() {
        file_.update();
        ByteReader reader(file_.getUnread());
        const auto number = reader.little<Number>();
        file_.skip(sizeof(Number));
        // ok_ never returns to true, so one short read marks the whole run. The number means
        // nothing until ok_ has been checked.
        ok_ = ok_ && reader.ok();
        return number;
    }

    Trie& trie_;
    PartialFile file_;
    const IIndexCorrectionCallback* const callback_;
    bool ok_ = true;
};

// Ids are added without looking for equal ones: loading the same file twice lists each id twice.
bool Trie::mergeLoad(const std::string& path, const IIndexCorrectionCallback* callback) {
    return Merger(*this, path, callback).run();
}

void Trie::save(ByteWriter& out) const { saveNode(root, out); }

// Only the id 7 under "AB" is saved as 1 'A' 1 'B' 0 1 1 7 1 0 1 0: the children come first, then
// each node's subtree count, its number of ids and the ids.
void Trie::saveNode(Place node, ByteWriter& out) const {
    int childCount = 0;
    for (Place child = nodes_[node].firstChild; child != none; child = nodes_[child].nextSibling)
        ++childCount;
    out.little<std::int32_t>(childCount);
    for (Place child = nodes_[node].firstChild; child != none; child = nodes_[child].nextSibling) {
        out.little<std::uint8_t>(nodes_[child].key);
        saveNode(child, out);
    }
    std::vector<int> ids;
    appendIds(node, ids);
    // After removals this may exceed the ids that are left. It is saved as it stands, so
    // getMatching() decides the same way after loading.
    out.little<std::int32_t>(nodes_[node].subtreeCount);
    out.little<std::int32_t>(static_cast<std::int32_t>(ids.size()));
    for (const int id : ids) out.little<std::int32_t>(id);
}

// Changing

void Trie::insert(std::string_view name, int id) {
    // Counts every node on the path, the root included, and stops at INT32_MAX instead of
    // overflowing. An empty name puts its id at the root.
    const auto count = [this](Place node) {
        if (nodes_[node].subtreeCount < INT32_MAX) ++nodes_[node].subtreeCount;
    };
    Place node = root;
    count(node);
    for (const char key : name) {
        node = findOrAddChild(node, static_cast<std::uint8_t>(key));
        count(node);
    }
    addId(node, id);
}

// Walks the address of each link rather than the nodes, so a new child goes in first, between or
// last by the same assignment. With children A and C, key B stops at A's nextSibling; the new node
// takes over C and A then points to B.
Trie::Place Trie::findOrAddChild(Place parent, std::uint8_t key) {
    Place* link = &nodes_[parent].firstChild;
    while (*link != none && nodes_[*link].key < key) link = &nodes_[*link].nextSibling;
    if (*link == none || nodes_[*link].key != key) {
        // link points into nodes_ across this push_back. That holds because a deque leaves its
        // elements in place when it grows at the end; a vector would not.
        nodes_.push_back({.nextSibling = *link, .key = key});
        *link = static_cast<Place>(nodes_.size() - 1);
    }
    return *link;
}

// Each entry points to the one added before it, so the chain runs from newest to oldest and
// appendIds() has to turn it round.
void Trie::addId(Place node, int id) {
    ids_.push_back({id, nodes_[node].lastId});
    nodes_[node].lastId = static_cast<Place>(ids_.size() - 1);
}

bool Trie::removeElement(int id) { return removeBelow(root, id); }

// Returns whether the node is left with neither ids nor children, upon which the parent's loop
// unlinks it. Empty branches thus vanish from the bottom up.
bool Trie::removeBelow(Place place, int id) {
    Node& node = nodes_[place];
    for (Place* link = &node.lastId; *link != none;) {
        IdLink& entry = ids_[*link];
        // After unlinking, link stays where it is and now names the next entry, so repeated
        // entries of the id go too.
        if (entry.id == id)
            *link = entry.previous;
        else
            link = &entry.previous;
    }
    for (Place* link = &node.firstChild; *link != none;) {
        Node& child = nodes_[*link];
        if (removeBelow(*link, id))
            *link = child.nextSibling;
        else
            link = &child.nextSibling;
    }
    return node.lastId == none && node.firstChild == none;
}

// Searching

Trie::Place Trie::find(std::string_view name) const {
    // An empty name finds the root. The node found may have no ids of its own, when it is only the
    // beginning of longer names.
    Place node = root;
    for (const char key : name) {
        node = nodes_[node].firstChild;
        while (node != none && nodes_[node].key != static_cast<std::uint8_t>(key))
            node = nodes_[node].nextSibling;
        if (node == none) break;
    }
    return node;
}

std::vector<int> Trie::getMatching(std::string_view text, int limit) const {
    std::vector<int> ids;
    const Place node = find(text);
    if (node == none) return ids;
    // With a limit of 100, a count of 100 still lists the whole subtree, while 101 lists only the
    // ids at the node itself.
    if (nodes_[node].subtreeCount > limit)
        appendIds(node, ids);
    else
        appendAllIds(node, ids);
    return ids;
}

std::vector<int> Trie::getAllElements() const {
    std::vector<int> ids;
    appendAllIds(root, ids);
    return ids;
}

bool Trie::isElement(std::string_view name) const {
    const Place node = find(name);
    return node != none && nodes_[node].lastId != none;
}

std::vector<std::string> Trie::createIdentifierList(std::string prefix) const {
    std::vector<std::string> names;
    appendNames(root, prefix, names);
    return names;
}

void Trie::appendIds(Place node, std::vector<int>& ids) const {
    const auto before = std::ssize(ids);
    for (Place link = nodes_[node].lastId; link != none; link = ids_[link].previous)
        ids.push_back(ids_[link].id);
    // The vector may already hold ids of other nodes, so only the part added here is reversed.
    std::reverse(ids.begin() + before, ids.end());
}

// A node's own ids come before those of its children, so a name precedes the longer names that
// begin with it.
void Trie::appendAllIds(Place node, std::vector<int>& ids) const {
    appendIds(node, ids);
    for (Place child = nodes_[node].firstChild; child != none; child = nodes_[child].nextSibling)
        appendAllIds(child, ids);
}

// One string serves the whole descent: a key is pushed before each child and popped after it, so
// name is unchanged on return.
void Trie::appendNames(Place node, std::string& name, std::vector<std::string>& names) const {
    if (nodes_[node].lastId != none) names.push_back(name);
    for (Place child = nodes_[node].firstChild; child != none; child = nodes_[child].nextSibling) {
        name.push_back(static_cast<char>(nodes_[child].key));
        appendNames(child, name, names);
        name.pop_back();
    }
}
