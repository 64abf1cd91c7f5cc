Imports System.Data.SqlClient

''' <summary>
''' Code for others: SQL, HTML, CSS and JSON, from texts over several lines.
''' </summary>
Public Class Texts
    Public Property Title As String = "a ""b"""
    Public Property Color As String = "#fff"
    Public Property Ids As New List(Of Integer)
    Private Const Tables As String = "
CREATE TABLE person (
  id=5,
  name nvarchar(50) NOT NULL DEFAULT ''
);"

    Public Function Save(name As String, city As String, born As Date, id As Integer) As String
        Dim sql = "UPDATE p SET
 name = '" & name.Replace("'", "''") & "',
 city='" & city & "',
 born='" & born.ToString("yyyy-MM-dd") & "'
WHERE id=" & id
        ' It's sorted by whoever calls.
        sql &= "
 AND x IN (" & String.Join(",", Ids) & ")
 AND y='" + city + "'
ORDER BY name"
        Return sql & ' don't wait
            ";" & _
            " -- done"
    End Function

    Public Function Build(db As String, days As Integer) As String
        Dim text = "
IF EXISTS (SELECT * FROM sys.objects WHERE name='" & db & "')
  DROP PROCEDURE " & db & ";
  SET @id = " & days & "
  IF @id=" & days & " BEGIN
    RETURN " & days & "
  END"
        Return text
    End Function

    Public Sub Insert(db As String, days As Integer)
        Execute("INSERT INTO p (name,born) VALUES (
  '" & db & "',
  '" & days & "'
)", True)
    End Sub

    Public Function Update(db As String, days As Integer) As String
        Return $"UPDATE {db} SET
  name='{db}',
  changed='{Date.Now:yyyy-MM-dd}'
WHERE id={days}"
    End Function

    Public Function Page(items As List(Of String)) As String
        Dim html = "<html>
<style>
  body { margin:0; color:" & Color & "; }
  .item { width:" & 100 / items.Count & "%; }
  a.b:hover { background:url(""x.png""); }
</style>
<body class=""main"">
"
        For Each item In items
            html &= "<a href=""" & item & """
  title='" & Title & "'>" & If(item = "", "-", item) & "</a>"
        Next
        Return html & Script(Title) & "</body>
</html>"
    End Function

    Private Function Script(id As String) As String
        Return "<script>
  var x = document.getElementById('" & id & "');
  if (x.title == """") return;
  x.draw();
</script>"
    End Function

    Public Function Json(name As String, age As Integer) As String
        Return "{
  ""name"": """ & name & """,
  ""age"": " & age & ",
  ""next"": [" & String.Join(",", name.Select(Function(c) """" & c & """")) & "]
}"
    End Function
End Class
