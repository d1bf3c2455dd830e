#pragma once

#include <memory>
#include <string>
#include <string_view>

class Document;
class IDocElement;

// The format of help pages (.hti) and of the pages that charts and weather reports make of themselves. A page
// is one command, which holds all others:
//
//     \T text \n                                        a text; in it `\` takes the next character as it is
//     \H child \n                                       a heading
//     \L page \ child \n                                a button that opens another page file
//     \F picture \ hspace \ vspace \n                   a picture, see FigureElement
//     \S step \ red \ green \ blue \ centre \ child \n  another size, colour and alignment, see StyleElement
//     \R child \ child \ ... \n                         children one below the other; with \C side by side
//
// Blanks and line ends count only between quotation marks, which don't show. A line that begins with # is a
// comment, also there.

/// The page's element, or null when anything in the page is wrong.
std::unique_ptr<IDocElement> parseHTI(std::string_view text, Document& document);

/// The command that shows a text of any origin. `"` and `\` have no safe form in a page and become `'` and
/// `/`.
std::string makeHTIText(std::string_view text);

/// Without the quotation mark at either end. A single one stays.
std::string StripQuotationMarks(std::string_view text);
