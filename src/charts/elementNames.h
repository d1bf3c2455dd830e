#pragma once

#include <string>
#include <string_view>
#include <vector>

class IChartElement;
class Trie;

/// Those of an airport's name are names of their own. Nothing for a text of one word. A single letter counts
/// only at the end.
std::vector<std::string> listWords(std::string_view name);

/// Enters all names of an element into a name index, in upper case, and as one types them without accents.
void insertInTrie(Trie& names, const IChartElement& element, int id);

/// As Trie::getMatching() does, for a UTF-8 text in any letter case. The index has only A to Z in upper case
/// and all other letters as the name is written.
std::vector<int> findInTrie(const Trie& names, std::string_view text, int limit);
