/*
 * Holds sample texts for the built-in languages, each with its expected colours written into the
 * text itself, so source and expectation can't drift apart. A user of the table takes a sample,
 * gets the language through LoadLanguage, strips the marks to obtain the plain source, and
 * compares the colours with the marks. The samples gather cases that are easy to get wrong: quotes
 * inside comments, strings that never end and must not spill into the next line, slashes that
 * divide or begin an expression, and languages embedded in others. The strings are literals, so
 * the views into them stay valid for the whole run.
 */
#pragma once

#include "app/core/languages/built_in_languages.h"

#include <algorithm>

namespace veltramond::app {

/// Some lines of a language with what is hard to read in it, and the colours that they must get: "«Keyword:int» x;".
struct LanguageSample {
    // The key of the language in BuiltInLanguage::All(). It is compared as a whole, so "ASP" and
    // "ASP.NET" are different languages and the spelling has to be the same in both tables.
    std::u16string_view language;
    // The source with its marks. The kind ends at the first colon and the rest belongs to the
    // source, so «String::name» stands for :name in the colour String. Marks follow each other but
    // don't nest: a string with an expression inside is written as one mark before it and one
    // after it. A mark may run over several lines, and blanks and line ends count as part of the
    // source. The raw strings end with a tilde between bracket and quote because some samples
    // contain a bracket and a quote side by side; a sample must not contain all three in a row.
    std::u16string_view marked;

    // Searches the built-in languages for the key and loads the match. The language has to be in
    // that list, as the result of the search is used without a look at whether anything was found;
    // so a new sample needs its language registered there first. Nothing is kept here: each call
    // searches and calls Load again, so a caller that needs the language more than once does
    // better to hold on to the reference.
    base::Ref<text::SyntaxLanguage> LoadLanguage() const {
        return std::ranges::find(BuiltInLanguage::All(), language, &BuiltInLanguage::key)->Load();
    }
};

// clang-format off
inline constexpr LanguageSample Samples[] = {
    {u"ASP", uR"~(«ServerSideScript:<%@» «XmlAttribute:Language»«XmlAttributeValue:="VBScript"» «XmlAttribute:CodePage»«XmlDelimiter:=»«XmlAttributeValue:65001» «ServerSideScript:%>»
«ServerSideScript:<%» «Keyword:Option» «Keyword:Explicit» «Comment:' a comment ends here» «ServerSideScript:%>»
«XmlDelimiter:<»«XmlName:ul» «XmlAttribute:class»«XmlAttributeValue:="»«ServerSideScript:<%=» IIf(n > 1, «String:"many"», «String:"one"») «ServerSideScript:%>»«XmlAttributeValue:"»«XmlDelimiter:>»
«ServerSideScript:<%» «Keyword:For» «Keyword:Each» item «Keyword:In» Request.Form «ServerSideScript:%>»
  «XmlDelimiter:<»«XmlName:li»«XmlDelimiter:>»«ServerSideScript:<%=» Server.HTMLEncode(item) «ServerSideScript:%>» «XmlEntity:&amp;» more«XmlDelimiter:</»«XmlName:li»«XmlDelimiter:>»
«ServerSideScript:<%» «Keyword:Next» «ServerSideScript:%>»
«XmlDelimiter:</»«XmlName:ul»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:script»«XmlDelimiter:>»«Keyword:var» count = 0x1F;«XmlDelimiter:</»«XmlName:script»«XmlDelimiter:>»
«XmlComment:<!-- until» «ServerSideScript:<%=» «Keyword:Now» «ServerSideScript:%>» «XmlComment:-->»
)~"},
    {u"ASP.NET", uR"~(«ServerSideScript:<%@» «XmlAttribute:Page» «XmlAttribute:Language»«XmlAttributeValue:="VB"» «XmlAttribute:Inherits»«XmlAttributeValue:="Shop.Cart"» «ServerSideScript:%>»
«XmlComment:<%-- Left out of the page. --%>»
«XmlDelimiter:<»«XmlName:asp:Label» «XmlAttribute:ID»«XmlAttributeValue:="Total"» «XmlAttribute:runat»«XmlAttributeValue:="server"» «XmlAttribute:Text»«XmlAttributeValue:='»«ServerSideScript:<%#» Eval(«String:"Sum"») «ServerSideScript:%>»«XmlAttributeValue:'» «XmlDelimiter:/>»
«XmlDelimiter:<»«XmlName:p» «XmlAttribute:title»«XmlAttributeValue:="»«ServerSideScript:<%$» «XmlAttributeValue:Resources: Cart, Hint» «ServerSideScript:%>»«XmlAttributeValue:"»«XmlDelimiter:>»«ServerSideScript:<%:» Name «ServerSideScript:%>»«XmlDelimiter:</»«XmlName:p»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:script» «XmlAttribute:runat»«XmlAttributeValue:="server"»«XmlDelimiter:>»
  «Keyword:Private» «Keyword:Sub» Page_Load() «Keyword:Handles» «Keyword:Me».Load
    Total.Text = «String:"1,50"» «Comment:' in euros»
    Print #1, «String:"#"»
  «Keyword:End Sub»
«XmlDelimiter:</»«XmlName:script»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:style»«XmlDelimiter:>»«CssSelector:p» { «CssPropertyName:color»: «CssPropertyValue:#333» }«XmlDelimiter:</»«XmlName:style»«XmlDelimiter:>»
)~"},
    {u"C", uR"~(«PreprocessorKeyword:#include» «PathSpec:<stdio.h>»   «Comment:// a path, and a comment»
«PreprocessorKeyword:#include» «PathSpec:"table.h"»
«PreprocessorKeyword:#define» SQUARE(x) \
    ((x) * (x)) «Comment:/* goes
    on */» + «String:'x'»

«Keyword:static» «Keyword:const» «Keyword:char» *names[] = {«String:"a\tb"», «String:u8"caf\u00e9"»};
«Keyword:int» main(«Keyword:void») {
    «Keyword:double» half = 0.5e-3, mask = 0x1Fu | 010; «Comment:// ends \
    only here»
    «Keyword:return» printf(«String:"%d\n"», «Keyword:sizeof» names / 2);
}
«Keyword:char» *open = «String:"unfinished;»
«Keyword:int» next;
)~"},
    {u"C++", uR"~(«PreprocessorKeyword:#pragma» «PreprocessorKeyword:once»
«PreprocessorKeyword:#include» «PathSpec:<vector>»
«Comment:/* Comments
   don't nest /* */»
«Keyword:template» <«Keyword:typename» T> «Keyword:class» Stack «Keyword:final» {
«Keyword:public»:
    «Keyword:explicit» Stack(size_t size = 1'000'000) «Keyword:noexcept»;
    «Keyword:virtual» «Keyword:bool» empty() «Keyword:const» { «Keyword:return» items.size() == 0b0; }
«Keyword:private»:
    std::vector<T> items; «Comment:// all of them»
};
«Keyword:auto» text = «String:R"(one "raw" \ text)"» + «String:R"--(an )" inside)--"»;
«Keyword:wchar_t» letter = «String:L'\''»;
)~"},
    {u"C#", uR"~(«XmlDocumentationTag:///» «XmlDocumentationTag:<summary>»«XmlDocumentationComment:Counts» «XmlDocumentationTag:<c>»«XmlDocumentationComment:words»«XmlDocumentationTag:</c>»«XmlDocumentationComment:.»«XmlDocumentationTag:</summary>»
«PreprocessorKeyword:#region» Don't look for strings here
«Keyword:using» System.Linq;

«Keyword:public» «Keyword:sealed» «Keyword:class» Counter<T> «Keyword:where» T : «Keyword:class» {
    «Keyword:private» «Keyword:readonly» «Keyword:decimal» rate = 1_000.5m;
    «Keyword:string» path = «CSharpVerbatimString:@"C:\temp\"» + «String:$"{name,-10}\n"»;
    «Keyword:string» raw = «String:"""A "raw" C:\"""»;
    «Comment:/* old */» «Keyword:char» quote = «String:'\''»;
    «Keyword:public» «Keyword:async» Task<«Keyword:int»> Count() =>
        «Keyword:from» word «Keyword:in» words «Keyword:where» word != «Keyword:null» «Keyword:select» word.Length;
}
«PreprocessorKeyword:#endregion» «Comment:// done»
)~"},
    {u"CSS", uR"~(«CssSelector:@import "base.css";»
«CssComment:/* Lists */»
«CssSelector:ul > li:first-child, a[href$=".pdf"]::after» {
  «CssPropertyName:color»: «CssPropertyValue:#c0392b !important»;
  «CssPropertyName:background»: «CssPropertyValue:url(data:image/png;base64,iVBORw==) no-repeat»
  «CssPropertyName:margin»: «CssPropertyValue:0 auto»;
  «CssSelector:a:hover» { «CssPropertyName:opacity»: «CssPropertyValue:.5» }
}
«CssSelector:@media (min-width: 40em)» {
  «CssSelector:.menu» { «CssPropertyName:width»: «CssPropertyValue:calc(100% - 2rem)»; «CssPropertyName:content»: «CssPropertyValue:"}"»; }
  «CssSelector::root» { «CssPropertyName:--gap»: «CssPropertyValue:1rem»; }
}
)~"},
    {u"HTML", uR"~(«XmlDeclaration:<!DOCTYPE html>»
«XmlDelimiter:<»«XmlName:html» «XmlAttribute:lang»«XmlAttributeValue:="en"»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:head»«XmlDelimiter:><»«XmlName:title»«XmlDelimiter:>»Bread «XmlEntity:&amp;» butter«XmlDelimiter:</»«XmlName:title»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:style»«XmlDelimiter:>»«CssSelector:h1» { «CssPropertyName:color»: «CssPropertyValue:teal» }«XmlDelimiter:</»«XmlName:style»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:script»«XmlDelimiter:>»
  «Keyword:if» (a < b && «String:/<\/p>/».test(s)) alert(«String:'»«XmlDelimiter:</»«XmlName:script»«XmlDelimiter:>»');
«XmlComment:<!-- Not shown -->» «XmlDelimiter:<»«XmlName:script»«XmlDelimiter:>»x = /open«XmlDelimiter:</»«XmlName:script»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:img» «XmlAttribute:src»«XmlAttributeValue:="bread.png"» «XmlAttribute:alt»«XmlAttributeValue:='Fresh'» «XmlAttribute:hidden»«XmlDelimiter:>»
«XmlDelimiter:<»«XmlName:a» «XmlAttribute:href»«XmlAttributeValue:="unfinished>»
«XmlDelimiter:<»«XmlName:p» «XmlAttribute:class»«XmlDelimiter:=»«XmlAttributeValue:note»«XmlDelimiter:>»Baked at 220«XmlEntity:&deg;»«XmlDelimiter:</»«XmlName:p»«XmlDelimiter:>»
«XmlDelimiter:</»«XmlName:html»«XmlDelimiter:>»
)~"},
    {u"Ini", uR"~(«Comment:; Last change: yesterday»
«IniFileLabel:[Connection]»
host = «IniFileNumber:192.168.0.1»
port = «IniFileNumber:8080» «Comment:; usual»
path = «String:"C:\Program Files\App"»
retries=«IniFileNumber:3»
color=#ff8800;bold
mask = «IniFileNumber:0xFF»

«Comment:# Other tools write comments like this»
«IniFileLabel:[Recent Files]»
file1=notes.txt
)~"},
    {u"Java", uR"~(«JavadocComment:/**
 * A queue, see {»«JavadocCommentTag:@link» «JavadocComment:java.util.Queue}.
 *» «JavadocCommentTag:@param» «JavadocComment:<T> what it holds
 */»
@SuppressWarnings(«String:"unchecked"»)
«Keyword:public» «Keyword:final» «Keyword:class» Ring<T> «Keyword:implements» Iterable<T> {
    «Keyword:private» «Keyword:static» «Keyword:final» «Keyword:long» MASK = 0xFF_FFL; «Comment:// eight digits»
    «Keyword:private» «Keyword:double» load = .75e0, limit = 1_000f;
    «Keyword:char» quote = «String:'\''», tab = «String:'\t'»;
    String text = «String:"""
        A "text" block
        """»;
    «Comment:/* a comment */» «Keyword:boolean» full = «Keyword:null» != items;
}
)~"},
    {u"JavaScript", uR"~(«Comment:// A slash may divide, or begin an expression.»
«Keyword:var» half = total / 2, parts = line.split(«String:/[/,]\s*/g»);
«Keyword:function» greet(name) {
  «Comment:/* says
     hello */»
  «Keyword:return» «String:`Hello ${»name || «String:'you'},
how are you?`»;
}
«Keyword:var» sizes = [0xFF, 0b101, 1_000n, .5e-3], text = «String:"it's \"here\""»;
«Keyword:if» (!«String:/^a\/b$/i».test(text)) «Keyword:throw» «Keyword:new» Error(«String:'none'»);
promise.catch(«Keyword:null»).finally(«Keyword:false»);
«Keyword:var» open = «String:'unfinished;»
«Keyword:var» next = 1;
)~"},
    {u"JSON", uR"~({
  «JsonPropertyName:"name"»: «String:"a \"b\""», «Comment:// why»
  «JsonPropertyName:"list"»: [-1.5e3, «Keyword:true», {}]
}
)~"},
    {u"Lua", uR"~(«Comment:-- A comment
--[==[ A longer one,
       with ]] inside ]==]»
«Keyword:local» M = { version = «String:"1.0"», «LuaGlobalVariable:_VERSION» }
«Keyword:function» M.split(text, sep)
  «Keyword:local» parts, n = {}, 0x1F + 1.5e3
  «Keyword:for» part «Keyword:in» «LuaFunction:string.gmatch»(text, «String:"[^"» .. sep .. «String:"]+"») «Keyword:do»
    «LuaFunction:table.insert»(parts, part)
  «Keyword:end»
  «Keyword:return» #parts ~= 0 «Keyword:and» parts «Keyword:or» «Keyword:nil»
«Keyword:end»
«LuaFunction:print»(«String:[[Raw \n text]]», «String:'it\'s'», M.type)
)~"},
    {u"Markdown", uR"~(«MarkdownHeadingDelimiter:#» «MarkdownHeadingText:Bread»
A «MarkdownEmphasis:*simple*» loaf, «MarkdownStrongEmphasis:**two hours**» from «MarkdownCode:`flour`» to table.
1. Mix 500 g of flour with «MarkdownOperator:[»«MarkdownLinkText:yeast»«MarkdownOperator:](»«MarkdownLinkUrl:https://example.com» «MarkdownLinkText:"dry"»«MarkdownOperator:)»
2. Wait «MarkdownEscapedCharacter:\*»patiently«MarkdownEscapedCharacter:\_»
   «MarkdownOperator:- [x]» Warm place

«MarkdownOperator:>» Water: snake_case isn't emphasis, 2 * 3 * 4 neither.

«MarkdownCodeBlockDelimiter:```c»
«MarkdownCode:int minutes = 45;»
«MarkdownCodeBlockDelimiter:```»
«MarkdownHorizontalRule:---»
«MarkdownOperator:|» Oven «MarkdownOperator:|» 220 «MarkdownOperator:|»
)~"},
    {u"Perl", uR"~(«PerlComment:#!/usr/bin/perl»
«PerlKeyword:use» strict; «PerlComment:# always»
«PerlKeyword:my» («PerlVariable:$name», «PerlVariable:@list», «PerlVariable:%seen») = («PerlString:"Ann"», «PerlNumber:1» .. «PerlNumber:0x1F»);
«PerlKeyword:while» («PerlKeyword:my» «PerlVariable:$line» = <STDIN>) {
  «PerlKeyword:next» «PerlKeyword:if» «PerlVariable:$line» =~ «PerlString:m{^\s*/}x» or «PerlVariable:$line» =~ «PerlString:/a"b/i»;
  «PerlVariable:$line» =~ «PerlString:s/don't/do not/g»; «PerlVariable:$line» =~ «PerlString:s#/it's#/#»;
  «PerlKeyword:print» «PerlString:"Hello» «PerlVariable:$name»«PerlString:,» «PerlVariable:$list»«PerlString:[0]\n"» «PerlKeyword:unless» «PerlVariable:$seen»{print}++;
}
«PerlKeyword:my» «PerlVariable:$half» = «PerlVariable:$sum»{all}/«PerlNumber:2» / «PerlVariable:$rate»; «PerlKeyword:print» «PerlString:<<"END"», 'done';
«PerlString:Don't stop at "quotes".
END»
«PerlComment:=pod
It's documentation.
=cut»
)~"},
    {u"PHP", uR"~(«XmlDelimiter:<»«XmlName:h1» «XmlAttribute:class»«XmlAttributeValue:="»«ServerSideScript:<?=» «PhpVariable:$kind» «ServerSideScript:?>»«XmlAttributeValue:"»«XmlDelimiter:>»«ServerSideScript:<?php» «PhpKeyword:echo» «PhpVariable:$title»; «ServerSideScript:?>»«XmlDelimiter:</»«XmlName:h1»«XmlDelimiter:>»
«ServerSideScript:<?php»
«PhpComment:/* A class */» «PhpKeyword:namespace» Shop;
«PhpKeyword:final» «PhpKeyword:class» Cart {
  «PhpKeyword:public» «PhpKeyword:function» total(«PhpKeyword:array» «PhpVariable:$items»): «PhpKeyword:float» {
    «PhpKeyword:return» «PhpFunction:array_sum»(«PhpVariable:$items») * 1.19; «PhpComment:// with tax» «ServerSideScript:?>»
«XmlDelimiter:<»«XmlName:p»«XmlDelimiter:>»Done«XmlDelimiter:</»«XmlName:p»«XmlDelimiter:>»«ServerSideScript:<?php»
    «PhpVariable:$text» = «PhpString:"Dear» «PhpVariable:{$this->name}»«PhpString:, it's» «PhpVariable:$day»«PhpString:\n"» . «PhpString:'it\'s'»;
    «PhpKeyword:if» («PhpVariable:$this»->count() === 0x0 and «PhpConstant:PHP_VERSION») «PhpKeyword:return» «PhpKeyword:NULL»;
    «PhpVariable:$sql» = «PhpString:<<<SQL
      SELECT "all" FROM cart
      SQL» . «PhpString:''»;
  }
}
)~"},
    {u"PowerShell", uR"~(«Comment:<# Lists large files.
   #>» «Keyword:param»([string] «PowerShellVariable:$Path» = «String:"."», [int] «PowerShellVariable:$Size» = 5MB)
«Keyword:function» Get-Large {
  «Keyword:foreach» («PowerShellVariable:$file» «Keyword:in» Get-ChildItem «PowerShellVariable:$Path» -Recurse) {
    «Keyword:if» («PowerShellVariable:$file».Length «Keyword:-gt» «PowerShellVariable:$Size» «Keyword:-and» «Keyword:-not» «PowerShellVariable:$file».IsReadOnly) {
      «String:"»$($file.Name)«String:: `"»«PowerShellVariable:$env:USER»«String:`" has» «PowerShellVariable:$Size»«String:"» «Comment:# quoted»
    }
  }
}
«PowerShellVariable:$text» = «String:@"
It's» «PowerShellVariable:$Path»
«String:"@»
«Keyword:return» «Keyword:$TRUE»
)~"},
    {u"Python", uR"~(«String:"""A module
that says "hello"."""»
«Keyword:import» re
«Keyword:class» Greeter(object):
    limit = 0xFF_FF + 0b11 + 1.5e-3j  «Comment:# numbers»
    «Keyword:def» «PythonSystemIdentifier:__init__»(«PythonSystemIdentifier:self», name=«PythonSystemIdentifier:None»):
        «PythonSystemIdentifier:self».name = name «Keyword:or» «String:f'{name!r} isn\'t'»
    @property
    «Keyword:def» parts(«PythonSystemIdentifier:self»):
        «Keyword:return» [p «Keyword:for» p «Keyword:in» re.split(«String:r"\s+"», «PythonSystemIdentifier:self».name) «Keyword:if» p «Keyword:is» «Keyword:not» «PythonSystemIdentifier:None»]
text = «String:'unfinished»
«Keyword:if» «PythonSystemIdentifier:__name__» == «String:"__main__"»: print(Greeter(«String:"Ann"»).parts)
)~"},
    {u"RTF", uR"~(«RtfGroupDelimiter:{»«RtfControlWord:\rtf1\ansi\deff0»
«RtfGroupDelimiter:{»«RtfControlWord:\fonttbl»«RtfGroupDelimiter:{»«RtfControlWord:\f0\fswiss» Helvetica;«RtfGroupDelimiter:}}»
«RtfGroupDelimiter:{»«RtfControlWord:\colortbl»;«RtfControlWord:\red0\green64\blue128»;«RtfGroupDelimiter:}»
«RtfControlWord:\f0\fs24» Plain, «RtfControlWord:\b» bold«RtfControlWord:\b0»  and «RtfControlWord:\i» italic«RtfControlWord:\i0» .«RtfControlWord:\par»
Caf«RtfControlSymbol:\'e9» «RtfControlSymbol:\{»braces«RtfControlSymbol:\}» and a back«RtfControlSymbol:\\»slash«RtfControlSymbol:\~»here.«RtfControlWord:\par»
«RtfControlWord:\pard\li-360» Done.
«RtfGroupDelimiter:}»
)~"},
    {u"Ruby", uR"~(«Comment:# Greets people»
«Keyword:class» Greeter < Base
  attr_reader «String::name»
  «Keyword:def» initialize(«String:name:» «String:"you"», «String:size:» 0x1F)
    «RubyVariable:@name» = name; «RubyVariable:@@count» ||= 1_000
  «Keyword:end»
  «Keyword:def» to_s = «String:"Hello» #{@name || "x"}«String:, it's» #{size / 2}«String:"»
«Keyword:end»
puts words.map(&«String::upcase»).grep(«String:/a\/"b/i») «Keyword:if» «RubyVariable:$stdout».tty?
text = «String:<<~TEXT».strip
  «String:Don't stop at "quotes".
TEXT»
list = «String:%w[a b]» + [«String:'c'», «String:?"», «String:%(it's)»]
«RubyIgnored:__END__
Ignored: "all" of it»
)~"},
    {u"SQL", uR"~(«SqlComment:-- Best customers
/* comments /* nest */ here */»
«SqlKeyword:DECLARE» «SqlVariable:@since» «SqlDataType:datetime» «SqlOperator:=» «SqlString:'2024-01-01'»;
«SqlKeyword:SELECT» «SqlKeyword:TOP» «SqlNumber:10» c.name, «SqlFunction:COUNT»(«SqlOperator:*») «SqlKeyword:AS» orders, «SqlFunction:SUM»(o.total) «SqlOperator:*» «SqlNumber:1.19»
«SqlKeyword:FROM» [Order Details] «SqlKeyword:AS» o
  «SqlOperator:LEFT» «SqlOperator:JOIN» customers c «SqlKeyword:ON» c.id «SqlOperator:=» o.customer_id
«SqlKeyword:WHERE» o.total «SqlOperator:>=» «SqlNumber:1.5e2» «SqlOperator:AND» c.name «SqlOperator:NOT» «SqlOperator:LIKE» «SqlString:N'O''%'»
«SqlKeyword:GROUP» «SqlKeyword:BY» c.name «SqlKeyword:HAVING» «SqlFunction:COUNT»(«SqlOperator:*») «SqlOperator:>» «SqlNumber:0x1F»;
«SqlKeyword:IF» «SqlSystemVariable:@@ROWCOUNT» «SqlOperator:=» «SqlNumber:0» «SqlKeyword:PRINT» «SqlString:'none'»;
«SqlKeyword:CREATE» «SqlKeyword:TABLE» t (id «SqlDataType:int» «SqlKeyword:PRIMARY» «SqlKeyword:KEY», note «SqlDataType:varchar»(«SqlNumber:50») «SqlKeyword:NULL»);
)~"},
    {u"VB", uR"~(«XmlDocumentationTag:'''» «XmlDocumentationTag:<summary>»«XmlDocumentationComment:Counts words.»«XmlDocumentationTag:</summary>»
«PreprocessorKeyword:#Region» «String:"Counting"» «Comment:' all of it»
«PreprocessorKeyword:#If» DEBUG «PreprocessorKeyword:Then»
«Keyword:Public» «Keyword:Class» Counter
  «Keyword:Private» «Keyword:Const» Limit «Keyword:As» «Keyword:Integer» = &HFF
  «Keyword:Private» started «Keyword:As» «Keyword:Date» = #1/31/2024#
  «Keyword:Public» «Keyword:Function» Count(text «Keyword:As» «Keyword:String») «Keyword:As» «Keyword:Long» «Comment:' words»
    «Keyword:If» text «Keyword:Is» «Keyword:Nothing» «Keyword:OrElse» text.Class = «String:""» «Keyword:Then» «Keyword:Return» 0
    «Keyword:Return» text.Split(«String:" "»c).Length * 1.5F _
      + «String:$"say ""hi"""».Length
  «Keyword:End Function»
«Keyword:End Class»
«PreprocessorKeyword:#End If»
)~"},
    {u"VBScript", uR"~(«Keyword:Option» «Keyword:Explicit»
«Comment:' Counts files»
«Keyword:Dim» fso, count : count = &HFF
«Keyword:Set» fso = «Keyword:CreateObject»(«String:"Scripting.FileSystemObject"»)
«Keyword:For» «Keyword:Each» file «Keyword:In» fso.GetFolder(«String:"."»).Files
  «Keyword:If» file.Size > 1.5 «Keyword:And» «Keyword:Not» «Keyword:IsNull»(file) «Keyword:Then»
    count = count + 1 «Comment:' one more»
  «Keyword:End» «Keyword:If»
«Keyword:Next»
«Comment:Rem An older comment»
«Keyword:MsgBox» «String:"Found ""many"": "» & count, vbOKOnly
x = «String:"unfinished»
y = #1/31/2024#
)~"},
    {u"XAML", uR"~(«XmlDelimiter:<»«XmlName:Button» «XmlAttribute:Content»«XmlAttributeValue:="»«XamlAttributeMarkupExtensionValue:{Binding Name, Mode='x'}»«XmlAttributeValue:"»
  «XmlAttribute:Tag»«XmlAttributeValue:='» «XamlAttributeMarkupExtensionValue:{x:Null}»«XmlAttributeValue:'» «XmlAttribute:x:Name»«XmlAttributeValue:="a {b}"»«XmlDelimiter:/>»
)~"},
    {u"XML", uR"~(«XmlDelimiter:<?»«XmlProcessingInstruction:xml version="1.0"»«XmlDelimiter:?>»
«XmlDelimiter:<!»«XmlDeclaration:DOCTYPE a» «XmlDelimiter:[»
  «XmlDelimiter:<!»«XmlDeclaration:ENTITY b "c"»«XmlDelimiter:>» «XmlComment:<!-- d - e -->»
«XmlDelimiter:]>»
«XmlDelimiter:<»«XmlName:a:b» «XmlAttribute:c»«XmlAttributeValue:='>'» «XmlAttribute:d» «XmlAttributeValue:= "x
&lt;"»«XmlDelimiter:>»
  g «XmlEntity:&amp;» 1 «XmlDelimiter:<![CDATA[»«XmlCDataSection:<h> ]» «XmlDelimiter:]]>» «XmlDelimiter:<» 2 «XmlDelimiter:<»«XmlName:i»«XmlDelimiter:/>»
«XmlDelimiter:</»«XmlName:a:b» «XmlDelimiter:>»
)~"},
};
// clang-format on

}  // namespace veltramond::app
