Option Strict On
Imports System.Data.SqlClient
Imports System.Runtime.InteropServices
Imports System.Threading.Tasks
Imports <xmlns:m="urn:mail">

''' <summary>Writes to all who have not paid yet.</summary>
Public Class MailMerge
    Inherits Form
    Implements IDisposable, IProgress(Of Integer)

    Private Const Query As String = "
        select name, total
          from customers
         where not paid and total > 0 or name like ""A%"" ' no comment
         order by name"

    Private Shared ReadOnly Settings As String = "{
        ""next"": ""and not"",
        ""end"": [1, 2, 3]
    }"

    Public Event Sent(customer As String)
    Private WithEvents sendButton As Button, timer1 As Timer
    Private totals?() As Decimal

    <DllImport("user32.dll", CharSet:=CharSet.Auto)>
    Private Shared Function SendMessage(
        handle As IntPtr,
        <MarshalAs(UnmanagedType.LPWStr)>
        text As String,
        <Out> ByRef count As Integer) As Integer
    End Function

    Public Property Until As Date = #12/31/2026#
    Public Property Names As New List(Of String) From {"Ann", "Bob"}

    Public Sub New()
        InitializeComponent()
        AddHandler Me.Load, Sub(sender, e) Reload()
        AddHandler timer1.Tick, Async Sub(sender, e)
                                    Await Task.Delay(100)
                                    Reload()
                                End Sub
    End Sub

    Private Async Function LoadAsync() As Task(Of List(Of Customer))
        Dim customers As New List(Of Customer)
        Using connection As New SqlConnection(Settings),
              command As New SqlCommand(Query, connection)
            Await connection.OpenAsync()
            Using reader = Await command.ExecuteReaderAsync()
                While Await reader.ReadAsync()
                    customers.Add(New Customer With {.Name = reader.GetString(0), .Total = reader.GetDecimal(1)})
                End While
            End Using
        End Using
        Return customers
    End Function

    Private Sub Reload() Handles sendButton.Click, timer1.Tick
        Dim open = From customer In LoadAsync().Result
                   Where customer.Total > 10 AndAlso
                         If(customer.Name, "").Length > 0
                   Order By customer.Total Descending
                   Group customer By customer.Country Into people = Group, sum = Sum(customer.Total)
                   Select Country, people, sum

        For Each country In open
            For Each customer In country.people
                Dim mail = <m:mail to=<%= customer.Name %>>
                               <subject>To be or not to be, next end</subject>
                               <!-- and not
                                    end sub -->
                               <body><![CDATA[
End Sub
                                   Dim]]></body>
                               <%= From line In customer.Lines Select <line><%= line %></line> %>
                           </m:mail>
                Send($"Dear {customer.Name},
you owe us {customer.Total:N2} in {If(customer.Country, "your country")}.
Pay until {Until:d}{{!}}", mail...<subject>.Value)
            Next customer, country
        ReDim Preserve Me.totals(open.Count())
    End Sub

    Private Sub Send(text As String, subject As String)
        Try
            If text Is Nothing OrElse
                If(subject, "") = "" Then Exit Sub
            RaiseEvent Sent(subject)
        Catch ex As SmtpException When ex.StatusCode <> 0
            MessageBox.Show("Not sent: " & ex.Message & "
Try again?", "Mail")
        Finally
            names.Where(Function(name) (name.Length > 3)).
                ToList(). ' all of them
                Sort()
        End Try
    End Sub

    Public Sub Report(value As Integer) Implements IProgress(Of Integer).Report
    End Sub
End Class
