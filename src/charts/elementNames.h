#pragma once

class IChartElement;
class Trie;

/// Enters all names of an element into a name index, in upper case, and as one types them without accents.
void insertInTrie(Trie& names, const IChartElement& element, int id);
