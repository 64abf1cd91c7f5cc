#pragma once

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::languages::vb {

/// Whether "<" begins XML, and no comparison or attribute. The reader stands before it, and comes back.
bool BeginsXml(text::ITextBufferReader& reader);

/// Reads XML in the code through its end, with the elements and the code in it. The reader stands before "<". XML that
/// nobody has closed yet, for which it answers false, ends with the block around it.
bool ReadXml(text::ITextBufferReader& reader);

/// Reads a single tag, such as the `<item>` of `order.<item>`.
void ReadXmlTag(text::ITextBufferReader& reader);

}  // namespace veltramond::languages::vb
