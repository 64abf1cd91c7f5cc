/*
 * Reads XML schemas with Xerces and turns them into a graph of plain elements, attributes and
 * values. A source first passes a size check that reads it as ordinary XML; only then is it loaded
 * into the grammar pool. When all files are through, very large repeat counts are loosened in the
 * pool, the pool is locked, and its model is copied into the elements of the set. Problems go to
 * the caller's error list, and a set comes back even so.
 */
#include "veltramond/languages/web/xml/xml_schema_set.h"

#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_element.h"
#include "veltramond/languages/web/string_resources.h"
#include "veltramond/languages/web/xml/xml_folder_resolver.h"

#include <algorithm>
#include <map>
#include <set>
#include <xercesc/dom/DOMException.hpp>
#include <xercesc/framework/LocalFileInputSource.hpp>
#include <xercesc/framework/XMLGrammarPoolImpl.hpp>
#include <xercesc/framework/psvi/XSAnnotation.hpp>
#include <xercesc/framework/psvi/XSAttributeDeclaration.hpp>
#include <xercesc/framework/psvi/XSAttributeUse.hpp>
#include <xercesc/framework/psvi/XSComplexTypeDefinition.hpp>
#include <xercesc/framework/psvi/XSElementDeclaration.hpp>
#include <xercesc/framework/psvi/XSModel.hpp>
#include <xercesc/framework/psvi/XSModelGroup.hpp>
#include <xercesc/framework/psvi/XSMultiValueFacet.hpp>
#include <xercesc/framework/psvi/XSNamedMap.hpp>
#include <xercesc/framework/psvi/XSParticle.hpp>
#include <xercesc/framework/psvi/XSSimpleTypeDefinition.hpp>
#include <xercesc/framework/psvi/XSWildcard.hpp>
#include <xercesc/parsers/SAX2XMLReaderImpl.hpp>
#include <xercesc/sax/ErrorHandler.hpp>
#include <xercesc/sax/SAXParseException.hpp>
#include <xercesc/sax2/DefaultHandler.hpp>
#include <xercesc/util/SecurityManager.hpp>
#include <xercesc/validators/common/ContentSpecNode.hpp>
#include <xercesc/validators/schema/ComplexTypeInfo.hpp>
#include <xercesc/validators/schema/SchemaGrammar.hpp>

namespace veltramond::languages::xml {
namespace {

std::u16string ToText(const XMLCh* text) {
    return text ? std::u16string(text) : std::u16string();
}

/// Gathers what the reader has to say.
class ErrorList final : public xercesc::ErrorHandler {
public:
    explicit ErrorList(std::vector<std::u16string>& errors) : errors(errors) {}

    void warning(const xercesc::SAXParseException&) override {}
    void error(const xercesc::SAXParseException& exception) override { errors.push_back(ToText(exception.getMessage())); }
    void fatalError(const xercesc::SAXParseException& exception) override { error(exception); }
    void resetErrors() override {}

private:
    std::vector<std::u16string>& errors;
};

// Limits both how deep elements may nest and how long a chain of types and groups that refer to
// each other may be.
constexpr size_t MostNestedElements = 1'000;
constexpr XMLSize_t MostEntityExpansions = 10'000;
constexpr uint64_t MostCharacters = 100'000'000;
/// What can stand in one element: the reader makes a table that grows with their square.
constexpr uint64_t MostParts = 5'000;

/// Looks through schemas before they are read for good: the reader calls itself for each element in another one, and copies
/// a group to each place that refers to it.
class SizeCheck final {
public:
    /// A schema may refer to those that were accepted before.
    bool Accepts(xercesc::InputSource& source) {
        std::u16string id = ToText(source.getSystemId());
        if (files.contains(id)) return true;
        xercesc::SAX2XMLReaderImpl reader;
        reader.setFeature(xercesc::XMLUni::fgSAX2CoreValidation, false);
        reader.setFeature(xercesc::XMLUni::fgXercesSchema, false);
        reader.setFeature(xercesc::XMLUni::fgXercesDisableDefaultEntityResolution, true);
        reader.setFeature(xercesc::XMLUni::fgXercesLoadExternalDTD, false);
        xercesc::SecurityManager limits;
        limits.setEntityExpansionLimit(MostEntityExpansions);
        reader.setProperty(xercesc::XMLUni::fgXercesSecurityManager, &limits);
        FolderResolver nothing({});
        reader.setXMLEntityResolver(&nothing);
        // Works on a copy of the models, so that a file that is refused leaves those of the
        // accepted files as they were.
        File file(models);
        reader.setContentHandler(&file);
        reader.setErrorHandler(&file);
        try {
            reader.parse(source);
            // The entity limit arrives as a fatal error and not as TooLarge, so it has to be asked
            // for.
            if (file.isExpandedTooMuch) return false;
            file.CheckSizes();
        } catch (const TooLarge&) {
            return false;
        } catch (const xercesc::XMLException&) {
            // Who reads it says what is wrong with it.
        }
        models = std::move(file.models);
        files.insert(std::move(id));
        return true;
    }

private:
    struct TooLarge {};

    /// A type or a group: its own parts, and what it takes from others.
    struct Model {
        uint64_t partCount = 0;
        std::vector<std::u16string> references;
    };
    using Models = std::map<std::u16string, Model>;

    class File final : public xercesc::DefaultHandler {
    public:
        explicit File(Models known) : models(std::move(known)) {}

        void CheckSizes() {
            for (const auto& [name, model] : models) CountParts(name, 0);
        }

        Models models;
        bool isExpandedTooMuch = false;

    private:
        void startElement(const XMLCh*, const XMLCh* localName, const XMLCh*,
                          const xercesc::Attributes& attributes) override {
            // The size is taken before this element is added: 1,001 nested elements pass, the next
            // level throws.
            if (open.size() > MostNestedElements) throw TooLarge();
            std::u16string element = ToText(localName), name = ToText(attributes.getValue(u"name"));
            // Parts belong to the nearest type or group around them, however many sequences or
            // choices lie between; a nested complexType starts a model of its own.
            Model* model = open.empty() ? nullptr : open.back();
            // A reference may have a prefix.
            auto refer = [&](std::u16string_view kind, const XMLCh* value) {
                std::u16string text(base::Trim(ToText(value)));
                // Without a colon, find gives npos and adding 1 wraps to 0, so "s:address" and
                // "address" both become "address". The parts of equal names from different
                // namespaces therefore add up in one model.
                if (model && !text.empty())
                    model->references.push_back(std::u16string(kind) + text.substr(text.find(u':') + 1));
            };
            if (element == u"group") refer(u"group ", attributes.getValue(u"ref"));
            if (element == u"extension") refer(u"type ", attributes.getValue(u"base"));
            if (model && (element == u"element" || element == u"any")) ++model->partCount;
            if (element == u"complexType") {
                // The number of models grows with each new one, so it gives each unnamed type its
                // own key. Names hold no spaces, which keeps the three kinds of key apart.
                model =
                    &models[name.empty() ? u"unnamed " + base::FromUtf8(std::to_string(models.size())) : u"type " + name];
            } else if (element == u"group" && !name.empty()) {
                model = &models[u"group " + name];
            }
            // Pushed even when null, because endElement pops one each time. The pointers stay good
            // while models are added, as a std::map does not move its entries.
            open.push_back(model);
        }
        void endElement(const XMLCh*, const XMLCh*, const XMLCh*) override { open.pop_back(); }
        void characters(const XMLCh*, XMLSize_t length) override {
            if ((characterCount += length) > MostCharacters) throw TooLarge();
        }
        void fatalError(const xercesc::SAXParseException& exception) override {
            isExpandedTooMuch |= ToText(exception.getMessage()).find(u"expansion") != std::u16string::npos;
        }

        // Adds a model's own parts to those of each reference. A type with 3 elements that refers
        // twice to a group of 4 gives 3 + 4 + 4 = 11. Where each group refers twice to the next
        // and the last has 1 part, the thirteenth step would give 8,192 and throws. As no sum
        // above 5,000 is kept, the counts cannot overflow.
        uint64_t CountParts(const std::u16string& name, size_t depth) {
            auto model = models.find(name);
            // A name not known yet adds nothing; when a later file declares it, all models are
            // counted anew.
            if (model == models.end()) return 0;
            // One that refers to itself changes an older one of its name.
            auto [known, isNew] = counts.try_emplace(name, 1);
            // Also reached by a name whose count is still under way: it gives 1, which ends a
            // circle of references.
            if (!isNew) return known->second;
            if (depth > MostNestedElements) throw TooLarge();
            uint64_t count = model->second.partCount;
            for (const auto& reference : model->second.references) count += CountParts(reference, depth + 1);
            if (count > MostParts) throw TooLarge();
            return counts[name] = count;
        }

        /// What each open element belongs to.
        std::vector<Model*> open;
        std::map<std::u16string, uint64_t> counts;
        uint64_t characterCount = 0;
    };

    Models models;
    std::set<std::u16string> files;
};

using Particle = xercesc::ContentSpecNode;

bool IsPart(const Particle& particle) {
    return !particle.getFirst() && !particle.getSecond();
}

bool IsRepeated(const Particle& particle) {
    return particle.getMinOccurs() != 1 || particle.getMaxOccurs() != 1;
}

/// A part repeated by itself costs nothing, as long as no group is repeated.
bool HasRepeatedGroup(const Particle& particle) {
    if (IsPart(particle)) return false;
    const auto *first = particle.getFirst(), *second = particle.getSecond();
    // A repeated node is cheap only if it wraps a single leaf that occurs exactly once. An element
    // a wrapped in 0 to 500 gives false; a sequence of a and b with 0 to 500 gives true, and so
    // does an optional leaf inside a repeated node.
    if (IsRepeated(particle)) return !first || second || !IsPart(*first) || IsRepeated(*first);
    return (first && HasRepeatedGroup(*first)) || (second && HasRepeatedGroup(*second));
}

/// With each one as often as the reader will copy it.
uint64_t CountCopies(const Particle& particle) {
    // An unbounded maximum is -1, so the minimum decides: 3 to unbounded counts as 3, 0 to
    // unbounded as 1.
    auto times = static_cast<uint64_t>(std::max({particle.getMinOccurs(), particle.getMaxOccurs(), 1}));
    uint64_t parts = IsPart(particle) ? 1 : 0;
    if (const auto* first = particle.getFirst()) parts += CountCopies(*first);
    if (const auto* second = particle.getSecond()) parts += CountCopies(*second);
    // Cut off just above the limit, so that nested products cannot overflow yet still compare as
    // too many: 3 parts repeated 2,000 times give 6,000, returned as 5,001.
    return std::min(parts * times, MostParts + 1);
}

/// Whatever may stand there more often than that may stand there any number of times.
void ForgetLimits(Particle& particle, int most) {
    // This only loosens: with most at 100, 20 to 500 becomes 20 to unbounded, and 200 to 300
    // becomes 100 to unbounded. What matched before still matches, but more does too.
    if (particle.getMaxOccurs() > most) particle.setMaxOccurs(-1);
    if (particle.getMinOccurs() > most) particle.setMinOccurs(most);
    if (particle.getFirst()) ForgetLimits(*particle.getFirst(), most);
    if (particle.getSecond()) ForgetLimits(*particle.getSecond(), most);
}

void ForgetLargeLimits(const xercesc::XMLGrammarPool& grammars) {
    for (auto all = grammars.getGrammarEnumerator(); all.hasMoreElements();) {
        auto& grammar = all.nextElement();
        if (grammar.getGrammarType() != xercesc::Grammar::SchemaGrammarType) continue;
        auto* known = static_cast<xercesc::SchemaGrammar&>(grammar).getComplexTypeRegistry();
        if (!known) continue;
        for (xercesc::RefHashTableOfEnumerator<xercesc::ComplexTypeInfo> types(known); types.hasMoreElements();) {
            auto* content = types.nextElement().getContentSpec();
            if (!content || !HasRepeatedGroup(*content)) continue;
            // Tries the mildest cut first and changes nothing more once the count fits. For 3
            // parts with 0 to 80 inside a group with 0 to 80 the product is 19,200; 100 changes
            // nothing, 10 makes both unbounded and brings the count down to 3, and 1 is skipped.
            for (int most : {100, 10, 1})
                if (CountCopies(*content) > MostParts) ForgetLimits(*content, most);
        }
    }
}

/// The texts of all `documentation` elements, one after the other.
std::u16string ReadDocumentation(xercesc::XSAnnotation* annotation) {
    std::u16string text;
    for (; annotation; annotation = annotation->getNext()) {
        // Stays empty when the annotation cannot be read, so the loop below adds nothing and the
        // next annotation still gets its turn.
        base::XmlElement root;
        try {
            root = base::XmlElement::Read(base::ToUtf8(ToText(annotation->getAnnotationString())));
        } catch (const base::MarkupException&) {
            // One that holds half a book is not for a tip.
        }
        for (const auto& item : root.children) {
            std::u16string_view part = base::Trim(item.text);
            if (item.name.localName != u"documentation" || part.empty()) continue;
            if (!text.empty()) text += u' ';
            text += part;
        }
    }
    return text;
}

}  // namespace

/// Turns the reader's model into ours.
class XmlSchemaSet::Reader {
public:
    explicit Reader(XmlSchemaSet& target) : target(target) {}

    // Runs in two passes. The first gathers all global elements and substitutes, the second fills
    // in children and attributes, which needs both lists complete. Filling may find further local
    // elements; they join the waiting list, and the loop ends when none is left.
    void Read(xercesc::XSModel& model) {
        auto* globals = model.getComponents(xercesc::XSConstants::ELEMENT_DECLARATION);
        for (XMLSize_t i = 0; globals && i < globals->getLength(); ++i) {
            auto* declaration = static_cast<xercesc::XSElementDeclaration*>(globals->item(i));
            // Filed under the head that is replaced; abstract declarations cannot stand in a
            // document and are left out here and among the globals.
            if (auto* head = declaration->getSubstitutionGroupAffiliation(); head && !declaration->getAbstract())
                substitutes[head].push_back(declaration);
            if (!declaration->getAbstract()) target.globalElements.push_back(&Find(declaration));
        }
        while (!waiting.empty()) {
            auto* declaration = waiting.back();
            waiting.pop_back();
            Fill(*declaration, *elements[declaration]);
        }
    }

private:
    using ElementDeclaration = xercesc::XSElementDeclaration;

    // Gives the one element made for a declaration, at first with only its name. A schema in which
    // an element contains itself thus ends as a circle of pointers and not as endless work. The
    // addresses hold while the vector grows, because it stores unique_ptr.
    XmlSchemaElement& Find(ElementDeclaration* declaration) {
        XmlSchemaElement*& element = elements[declaration];
        if (!element) {
            element = target.elements.emplace_back(std::make_unique<XmlSchemaElement>()).get();
            element->name = {ToText(declaration->getName()), ToText(declaration->getNamespace())};
            waiting.push_back(declaration);
        }
        return *element;
    }

    void Fill(ElementDeclaration& declaration, XmlSchemaElement& element) {
        element.documentation = ReadDocumentation(declaration.getAnnotation());
        auto* type = declaration.getTypeDefinition();
        if (!type) return;
        if (type->getTypeCategory() == xercesc::XSTypeDefinition::SIMPLE_TYPE) {
            element.contentType = XmlSchemaContentType::TextOnly;
            element.values = ReadValues(static_cast<xercesc::XSSimpleTypeDefinition*>(type));
            return;
        }
        auto* complex = static_cast<xercesc::XSComplexTypeDefinition*>(type);
        element.contentType = ContentTypeOf(*complex);
        if (auto* particle = complex->getParticle()) AddChildren(*particle, element);
        auto* uses = complex->getAttributeUses();
        for (XMLSize_t i = 0; uses && i < uses->size(); ++i) {
            auto* attribute = uses->elementAt(i)->getAttrDeclaration();
            element.attributes.push_back({{ToText(attribute->getName()), ToText(attribute->getNamespace())},
                                          attribute->getScope() == xercesc::XSConstants::SCOPE_GLOBAL,
                                          ReadValues(attribute->getTypeDefinition()),
                                          ReadDocumentation(attribute->getAnnotation())});
        }
    }

    static XmlSchemaContentType ContentTypeOf(const xercesc::XSComplexTypeDefinition& type) {
        using Type = xercesc::XSComplexTypeDefinition;
        switch (type.getContentType()) {
            case Type::CONTENTTYPE_EMPTY:
                return XmlSchemaContentType::Empty;
            case Type::CONTENTTYPE_SIMPLE:
                return XmlSchemaContentType::TextOnly;
            case Type::CONTENTTYPE_ELEMENT:
                return XmlSchemaContentType::ElementOnly;
            default:
                return XmlSchemaContentType::Mixed;
        }
    }

    // Walks the particles with a stack of its own and flattens nested sequences and choices into
    // one list. The set keeps an element that appears in several branches from being listed twice;
    // its first place counts.
    void AddChildren(xercesc::XSParticle& root, XmlSchemaElement& element) {
        std::set<const XmlSchemaElement*> known;
        auto add = [&](ElementDeclaration* child) {
            const XmlSchemaElement& found = Find(child);
            if (known.insert(&found).second) element.children.push_back(&found);
        };
        std::vector<xercesc::XSParticle*> particles = {&root};
        while (!particles.empty()) {
            auto* particle = particles.back();
            particles.pop_back();
            if (auto* child = particle->getElementTerm()) {
                if (!child->getAbstract()) add(child);
                if (auto found = substitutes.find(child); found != substitutes.end())
                    std::ranges::for_each(found->second, add);
            } else if (auto* group = particle->getModelGroupTerm()) {
                auto* items = group->getParticles();
                // Pushed from last to first so that they come off in schema order.
                for (XMLSize_t i = items ? items->size() : 0; i-- > 0;) particles.push_back(items->elementAt(i));
            } else if (auto* wildcard = particle->getWildcardTerm()) {
                // Takes only elements declared globally, so the first pass of Read has to be over
                // by now.
                for (const auto* global : target.globalElements)
                    if (Allows(*wildcard, global->name.namespaceUri) && known.insert(global).second)
                        element.children.push_back(global);
            }
        }
    }

    // With NSCONSTRAINT_NOT the list names the namespaces that are shut out, in the default case
    // those that are let in.
    static bool Allows(xercesc::XSWildcard& wildcard, const std::u16string& namespaceUri) {
        auto* namespaces = wildcard.getNsConstraintList();
        bool isListed = false;
        for (XMLSize_t i = 0; namespaces && i < namespaces->size(); ++i)
            isListed |= ToText(namespaces->elementAt(i)) == namespaceUri;
        switch (wildcard.getConstraintType()) {
            case xercesc::XSWildcard::NSCONSTRAINT_ANY:
                return true;
            case xercesc::XSWildcard::NSCONSTRAINT_NOT:
                return !isListed;
            default:
                return isListed;
        }
    }

    /// Those of all parts of a union, and of the items of a list.
    static std::vector<XmlSchemaFacet> ReadValues(xercesc::XSSimpleTypeDefinition* root) {
        using Type = xercesc::XSSimpleTypeDefinition;
        // Filled in the order of the schema: a union of a type that lists small and large with a
        // boolean gives small, large, true, false, 0, 1.
        std::vector<XmlSchemaFacet> values;
        std::vector<Type*> types = {root};
        while (!types.empty()) {
            auto* type = types.back();
            types.pop_back();
            if (!type) continue;
            AddListedValues(*type, values);
            if (type->getVariety() == Type::VARIETY_LIST) types.push_back(type->getItemType());
            auto* members = type->getVariety() == Type::VARIETY_UNION ? type->getMemberTypes() : nullptr;
            for (XMLSize_t i = members ? members->size() : 0; i-- > 0;) types.push_back(members->elementAt(i));
            auto* primitive = type->getVariety() == Type::VARIETY_ATOMIC ? type->getPrimitiveType() : nullptr;
            // A boolean type lists no values in the schema, so its four spellings are added here.
            if (primitive && ToText(primitive->getName()) == u"boolean")
                for (const auto* value : {u"true", u"false", u"0", u"1"}) values.push_back({value, {}});
        }
        return values;
    }

    static void AddListedValues(xercesc::XSSimpleTypeDefinition& type, std::vector<XmlSchemaFacet>& values) {
        auto* facets = type.getMultiValueFacets();
        for (XMLSize_t i = 0; facets && i < facets->size(); ++i) {
            auto* facet = facets->elementAt(i);
            if (facet->getFacetKind() != xercesc::XSSimpleTypeDefinition::FACET_ENUMERATION) continue;
            auto* texts = facet->getLexicalFacetValues();
            // All values share one list of annotations: it tells which belongs to which only when each has one.
            auto* annotations = facet->getAnnotations();
            // Three values with two annotations get no documentation at all, rather than perhaps
            // the wrong one.
            bool isDocumented = annotations && texts && annotations->size() == texts->size();
            for (XMLSize_t value = 0; texts && value < texts->size(); ++value) {
                values.push_back({ToText(texts->elementAt(value)),
                                  isDocumented ? ReadDocumentation(annotations->elementAt(value)) : std::u16string()});
            }
        }
    }

    XmlSchemaSet& target;
    std::map<ElementDeclaration*, XmlSchemaElement*> elements;
    std::map<ElementDeclaration*, std::vector<ElementDeclaration*>> substitutes;
    std::vector<ElementDeclaration*> waiting;
};

XmlSchemaSet::XmlSchemaSet() {
    // Must come first: Xerces has to be started before any of its objects is made.
    StartXerces();
    grammars = std::make_unique<xercesc::XMLGrammarPoolImpl>();
}

// Defined here, where the grammar pool is a complete type; the header only declares it, and
// unique_ptr could not delete it there.
XmlSchemaSet::~XmlSchemaSet() = default;

// Appends to the errors without clearing them, and returns a set also when some or all files fail.
// A file that is too large or that throws is skipped, and the next ones are still read.
base::Ref<XmlSchemaSet> XmlSchemaSet::Load(const std::vector<std::filesystem::path>& files,
                                           const std::filesystem::path& folder, std::vector<std::u16string>& errors) {
    auto set = base::Make<XmlSchemaSet>();
    SizeCheck check;
    // Used for the listed files and handed to the resolver, with one SizeCheck for both, so that
    // the models of all files are counted together.
    auto accepts = [&](xercesc::InputSource& source) {
        bool isAccepted = check.Accepts(source);
        if (!isAccepted) errors.push_back(web::SR::GetString(web::SRName::XmlSchemaErrorTooLarge));
        return isAccepted;
    };
    FolderResolver resolver(folder, accepts);
    ErrorList errorList(errors);
    {
        xercesc::SAX2XMLReaderImpl reader(xercesc::XMLPlatformUtils::fgMemoryManager, set->grammars.get());
        reader.setFeature(xercesc::XMLUni::fgXercesSchema, true);
        reader.setFeature(xercesc::XMLUni::fgXercesSchemaFullChecking, true);
        // What the resolver does not supply is not fetched by Xerces itself either.
        reader.setFeature(xercesc::XMLUni::fgXercesDisableDefaultEntityResolution, true);
        reader.setFeature(xercesc::XMLUni::fgXercesLoadExternalDTD, false);
        reader.setXMLEntityResolver(&resolver);
        reader.setErrorHandler(&errorList);
        for (const auto& file : files) {
            xercesc::LocalFileInputSource source(base::FromUtf8(std::filesystem::absolute(file).string()).c_str());
            try {
                // The source opens its file twice, once for the check and once for loading. The
                // last argument keeps the grammar in the pool; without it there would be nothing
                // to build the model from.
                if (accepts(source)) reader.loadGrammar(source, xercesc::Grammar::SchemaGrammarType, true);
            } catch (const xercesc::XMLException& exception) {
                errors.push_back(ToText(exception.getMessage()));
            } catch (const xercesc::DOMException& exception) {
                // One of a version that the reader does not know
                errors.push_back(ToText(exception.getMessage()));
            }
        }
    }
    // Comes before the lock, so that the model and whoever takes the pool from Grammars() get the
    // loosened limits.
    ForgetLargeLimits(*set->grammars);
    set->grammars->lockPool();
    bool isChanged = false;
    if (auto* model = set->grammars->getXSModel(isChanged)) Reader(*set).Read(*model);
    return set;
}

// Looks only at global elements that are not abstract, so a schema that declares nothing but types
// or attributes does not count.
bool XmlSchemaSet::HasNamespace(const std::u16string& namespaceUri) const {
    return std::ranges::any_of(globalElements, [&](const auto* each) { return each->name.namespaceUri == namespaceUri; });
}

}  // namespace veltramond::languages::xml
