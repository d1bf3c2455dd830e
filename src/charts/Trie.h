#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

class ByteWriter;
class IIndexCorrectionCallback;

/// Ids by name, as a tree with one level for each byte of a name. Knows nothing of letter case or encodings;
/// whatever it lists comes in the order of unsigned bytes, and under one name in the order of insertion.
class Trie {
public:
    void insert(std::string_view name, int id);
    /// Visits the whole tree. What getMatching() counts stays as it is. True when nothing is left.
    bool removeElement(int id);

    /// The ids of all names that begin with the text; when more than `limit` of those have been inserted,
    /// only the ids of the text itself.
    std::vector<int> getMatching(std::string_view text, int limit) const;
    std::vector<int> getAllElements() const;
    bool isElement(std::string_view name) const;
    /// Whether a name may begin with the text.
    bool isPrefix(std::string_view text) const { return find(text) != none; }
    /// Every name that has an id, behind the prefix.
    std::vector<std::string> createIdentifierList(std::string prefix) const;

    /// Adds a saved tree, with its ids corrected if there is a callback. A missing file adds nothing. False
    /// when the file is damaged: what came before the damage has been added.
    [[nodiscard]] bool mergeLoad(const std::string& path, const IIndexCorrectionCallback* callback);
    void save(ByteWriter& out) const;

private:
    class Merger;

    // The names of the world make millions of nodes, so these are small and linked by their places.
    using Place = std::uint32_t;
    static constexpr Place root = 0;
    static constexpr Place none = UINT32_MAX;

    struct Node {
        Place firstChild = none;
        Place nextSibling = none;  // by ascending key
        Place lastId = none;
        std::int32_t subtreeCount = 0;
        std::uint8_t key = 0;
    };
    struct IdLink {
        std::int32_t id;
        Place previous;
    };

    Place find(std::string_view name) const;
    Place findOrAddChild(Place parent, std::uint8_t key);
    void addId(Place node, int id);
    void appendIds(Place node, std::vector<int>& ids) const;
    void appendAllIds(Place node, std::vector<int>& ids) const;
    void appendNames(Place node, std::string& name, std::vector<std::string>& names) const;
    bool removeBelow(Place node, int id);
    void saveNode(Place node, ByteWriter& out) const;

    std::deque<Node> nodes_{Node{}};  // growing moves none; removed ones stay as gaps
    std::deque<IdLink> ids_;
};
