// Turns source files into chart and terrain data; see README.md.

#include <iostream>

#include "foundation/text/strings.h"
#include "packager/packager.h"

// The first word that isn't an option or its value is the folder, and the others are sources:
// "--seed 7 out a b" reads a and b into out. Options may stand anywhere.
static std::optional<Packaging> readArguments(int count, char** arguments) {
    Packaging packaging;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        // An option that needs a value but comes last falls through to the test for dashes and is
        // refused like an unknown one.
        const bool hasValue = i + 1 < count;
        if (word == "--mirror")
            packaging.asMirror = true;
        else if (word == "--name" && hasValue)
            packaging.name = arguments[++i];
        else if (word == "--vendor" && hasValue)
            packaging.vendor = arguments[++i];
        else if (word == "--seed" && hasValue)
            packaging.seed = convertStringTo<unsigned>(arguments[++i]);
        else if (word.starts_with("--"))
            return std::nullopt;
        else if (packaging.folder.empty())
            packaging.folder = word;
        else
            packaging.sources.push_back(word);
    }
    // Sources only fill up after the folder, so this covers a missing folder too.
    return packaging.sources.empty() ? std::nullopt : std::optional(packaging);
}

int main(int count, char** arguments) {
    const auto packaging = readArguments(count, arguments);
    if (!packaging) {
        std::cerr << "Makes chart and terrain data: "
                     "packager [--mirror] [--name NAME] [--vendor VENDOR] [--seed NUMBER] FOLDER SOURCE...\n";
        return 1;
    }
    // Failures end in a message and the same exit code as wrong arguments.
    try {
        makePackages(*packaging, std::cerr);
        return 0;
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << '\n';
        return 1;
    }
}
