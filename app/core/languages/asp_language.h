#pragma once

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// Lets an ASP or ASP.NET page say in which language its server code is written: «<%@ Page Language="C#" %>». That is why
/// each document of these languages has a language object of its own.
void RegisterServerLanguageServices(text::SyntaxLanguage& language);

}  // namespace veltramond::app
