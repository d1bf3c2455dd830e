#include "charts/elementNames.h"

#include "charts/IChartElement.h"
#include "charts/Trie.h"
#include "foundation/text/strings.h"

void insertInTrie(Trie& names, const IChartElement& element, int id) {
    const int count = element.getTrieInsertionNameCount();
    for (int i = 0; i < count; ++i) names.insert(convertStringToUpper(element.getTrieInsertionName(i)), id);
}
