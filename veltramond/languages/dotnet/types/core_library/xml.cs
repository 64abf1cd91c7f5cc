// XML as a tree, for what VB writes as code.
using System.Collections.Generic;

namespace System.Xml.Linq {
    public sealed class XName : IEquatable<XName> {
        public string LocalName { get; }
        public XNamespace Namespace { get; }
        public string NamespaceName { get; }
        public static XName Get(string expandedName);
    }
    public sealed class XNamespace {
        public string NamespaceName { get; }
        public XName GetName(string localName);
    }
    public abstract class XObject {
        public XDocument Document { get; }
        public XElement Parent { get; }
    }
    public class XAttribute : XObject {
        public XAttribute(XName name, object value);
        public XName Name { get; }
        public string Value { get; set; }
        public void Remove();
        public void SetValue(object value);
    }
    public abstract class XNode : XObject {
        public XNode NextNode { get; }
        public XNode PreviousNode { get; }
        public void AddAfterSelf(object content);
        public void AddBeforeSelf(object content);
        public IEnumerable<XElement> Ancestors();
        public void Remove();
        public void ReplaceWith(object content);
    }
    public abstract class XContainer : XNode {
        public XNode FirstNode { get; }
        public XNode LastNode { get; }
        public void Add(object content);
        public IEnumerable<XElement> Descendants();
        public IEnumerable<XElement> Descendants(XName name);
        public XElement Element(XName name);
        public IEnumerable<XElement> Elements();
        public IEnumerable<XElement> Elements(XName name);
        public IEnumerable<XNode> Nodes();
        public void RemoveNodes();
    }
    public class XElement : XContainer {
        public XElement(XName name, params object[] content);
        public bool HasAttributes { get; }
        public bool HasElements { get; }
        public bool IsEmpty { get; }
        public XName Name { get; set; }
        public string Value { get; set; }
        public XAttribute Attribute(XName name);
        public IEnumerable<XAttribute> Attributes();
        public static XElement Load(string uri);
        public static XElement Parse(string text);
        public void Save(string fileName);
        public void SetAttributeValue(XName name, object value);
        public void SetElementValue(XName name, object value);
    }
    public class XDocument : XContainer {
        public XDocument(params object[] content);
        public XElement Root { get; }
        public static XDocument Load(string uri);
        public static XDocument Parse(string text);
        public void Save(string fileName);
    }
    public static class Extensions {
        public static IEnumerable<XElement> Descendants(this IEnumerable<XElement> source, XName name);
        public static IEnumerable<XElement> Elements(this IEnumerable<XElement> source, XName name);
        public static string Value(this IEnumerable<XElement> source);
    }
}
