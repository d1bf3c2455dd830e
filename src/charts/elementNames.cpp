#include "charts/elementNames.h"

#include "charts/IChartElement.h"
#include "charts/Trie.h"
#include "foundation/text/plainSpelling.h"
#include "foundation/text/strings.h"

void insertInTrie(Trie& names, const IChartElement& element, int id) {
    const int count = element.getTrieInsertionNameCount();
    for (int i = 0; i < count; ++i) {
        const std::string name = element.getTrieInsertionName(i);
        names.insert(convertStringToUpper(name), id);
        for (const std::string& spelling : listPlainSpellings(name)) names.insert(spelling, id);
    }
}
