Imports System : Imports System.Collections
Namespace My
    <Global.System.Runtime.CompilerServices.CompilerGeneratedAttribute(), _
     Global.System.CodeDom.Compiler.GeneratedCodeAttribute("Designer", "16.0.0.0"), _
     Global.System.ComponentModel.EditorBrowsableAttribute(Global.System.ComponentModel.EditorBrowsableState.Advanced)> _
    Partial Friend NotInheritable Class MySettings
        Inherits Global.System.Configuration.ApplicationSettingsBase
        Private Shared defaultInstance As MySettings = CType(Global.System.Configuration.ApplicationSettingsBase.Synchronized(New MySettings()),MySettings)
#Region "Auto-Save"
#If HAS_WINDOWS Then
    Private Shared addedHandler As Boolean
    Private Shared addedHandlerLockObject As New Object
    <Global.System.Diagnostics.DebuggerNonUserCodeAttribute(), Global.System.ComponentModel.EditorBrowsableAttribute(Global.System.ComponentModel.EditorBrowsableState.Advanced)> _
    Private Shared Sub AutoSaveSettings(sender As Global.System.Object, e As Global.System.EventArgs)
        If My.Application.SaveMySettingsOnExit Then
            My.Settings.Save()
        End If
    End Sub
#End If
#End Region
        Public Shared ReadOnly Property [Default]() As MySettings
            Get
#If HAS_WINDOWS Then
               If Not addedHandler Then
                    SyncLock addedHandlerLockObject
                        If Not addedHandler Then
                            AddHandler My.Application.Shutdown, AddressOf AutoSaveSettings
                            addedHandler = True
                        End If
                    End SyncLock
                End If
#End If
                Return defaultInstance
            End Get
        End Property
        Public Property Name() As String
            Get
                Return CType(Me("Name"),String)
            End Get
            Set
                Me("Name") = value
            End Set
        End Property
    End Class
End Namespace
<Flags> Public Enum Kinds : None = 0 : All = -1 : End Enum
<Flags()> _
Friend Enum Kinds2 As Long ' kinds
    ''' <summary>x</summary>
    A = 1 ' one
    B
End Enum ' end
#Disable Warning X1 ' unused
Public Class Straße(Of T)
    Public Sub New
        MyBase.New
    End Sub
    Dim a As Integer, _
        b As Integer
    Function GetBytes() As Byte()
        If a = 1 Then b = 2 Else _
            b = 3
        If a Then
            b = 1
        ElseIf b Then a = 1
        Else b = 2
        End If
        If a Then End
        Select Case a : Case 1: b = 1: a = 2
            Case 2
        End Select
        Dim x() As Byte = {&H1, &H2}, e As [Enum], c = """"c, d1 = 1.0E+10, g = 1E-5, h = 5.0!, i = a-1, j=a - -1
        Dim items = New List(Of Integer)({1, 2}), k = Foo(Of Integer)(x), l = y.OfType(Of Foo).ToList, m = DirectCast(y, Foo)(0)
        For Each z In Await Foo() : Next
        For i% = 0 To 5 : x(i) = 1 : Next i
        Try : a() : Catch : End Try
        Using New Foo() : End Using
        With New Foo(1)
            .Bar = .Baz(0).Qux : .X.Y()
            Dim xx = .A + .B
            If .Bar Then .Baz()
            Foo(.Bar, .Baz)
            Dim an = New With {.Bar, .Baz}
        End With
        Dim a1 As New Foo, b1 As New Bar(1), c2 As Integer = If(a, 0)
        AddHandler x.Y, New EventHandler(AddressOf Z)
        Console.Write("a" + vbTab) ' comment with "quote
        If (a) = (b) Then c()
        Dim 名前 = "x".ToString("0.00") & (1 + 2).ToString & {1, 2}.Length
        Dim xml = <a></a>.Elements, xml2 = <a b=<%= c %>/>
        Dim fn As Func(Of Integer) = Function() New Foo().A, act = Sub(q) q.Y = 1
        Return (From aa In b Where aa.X Select aa).First
    End Function
    Public Shared Operator Not(x As Straße(Of T)) As Boolean
        Return False
    End Operator
    Protected Overrides ReadOnly Property CreateParams() As CreateParams
        Get
            Dim cp As CreateParams = MyBase.CreateParams
            cp.ExStyle = cp.ExStyle Or &H20
            Return cp
        End Get
    End Property
    Property Handler As Action = Sub()
                                     Foo()
                                 End Sub
    Private ReadOnly cmp = New Comparison(Of Integer)(Function(x, y)
                                                          Return x - y
                                                      End Function)
    Sub Queries()
        Dim q = From c In customers Join o In orders On c.ID Equals o.CustomerID Where o.Total > 1000D Order By c.Name, o.Total Descending Select c.Name, o.Total
        Dim q2 = From n In numbers Let sq = n * n Where sq > 5 Select New With {Key n, sq}
        Dim q3 = From c In customers
                 Group c By c.City, c.Country Into Customers = Group, Count(), Total = Sum(c.Total)
                 Order By Count Descending
                 Take 10
        Dim q4 = From s In "abc".ToCharArray() Select s Distinct
        Dim q5 = From a In x, b In y Where a = b AndAlso Not a.Foo Select a Skip 2 Take 3
        Dim q6 = (From line In IO.File.ReadAllLines("a")
                  Let parts = line.Split(","c)
                  Select New Foo With {
                      .A = parts(0),
                      .B = Integer.Parse(parts(1))
                  }).ToDictionary(Function(f) f.A)
        For Each g In From c In customers Group By c.City Into Group
            Console.WriteLine(g.City)
            For Each c In g.Group
            Next
        Next
        If (From c In customers Where c.X).Any() Then Return
        Dim total = Aggregate c In customers Into Sum(c.Total)
        Dim from = 1, group = 2
        x = from + group
        Call from.Foo()
        Dim skip = From i In Enumerable.Range(1, 5)
        Select Case from
            Case 1
        End Select
        Dim last = From i In a
                   Select i
        Select Case last
            Case Nothing
        End Select
    End Sub
    Iterator Function It() As IEnumerable(Of Integer)
        For index = 1 To 3
            Yield index
        Next
        Yield -1
        Yield (2)
    End Function
    Private Async Sub Btn_Click(sender As Object, e As EventArgs) Handles Btn.Click, Btn2.Click
        Dim t As Task(Of Integer) = FooAsync()
        Dim r = Await t
        r = Await t.ConfigureAwait(False) + Await t
        Await Task.Run(Sub()
                           Threading.Thread.Sleep(1)
                       End Sub)
        Await Task.Run(Async Function() As Task(Of Integer)
                           Return Await t
                       End Function)
        If Await t > 5 Then Return
        While Await reader.ReadAsync()
        End While
        Foo(Await t, Not Await t2)
    End Sub
End Class
