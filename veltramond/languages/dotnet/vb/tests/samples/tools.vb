Option Infer On
#Const TRACE_ALL = False
<Assembly: CLSCompliant(True)>

Public Module Tools
    Public Declare Ansi Function GetTickCount Lib "clock" Alias "GetTicks" () As Integer
    <DllImport("sound", EntryPoint:="Beep", _
               SetLastError:=True)> _
    Private Function Beep(ByVal frequency As Integer, ByVal duration As Integer) As Boolean
    End Function

    Public Delegate Function Filter(Of In T)(item As T) As Boolean
    Friend lastError As Exception

#If TRACE_ALL Then
    Public Sub Log(message As String, ParamArray values() As Object)
        Debug.Print(message, values)
    End Sub
#Else
    Public Sub Log(message As String, ParamArray values() As Object)
    End Sub
#End If

    <Runtime.CompilerServices.Extension()>
    Public Function Shorten(text As String, length As Integer) As String
        Return If(text Is Nothing OrElse text.Length <= length, text, text.Substring(0, length))
    End Function

    Function Retry(Of T)(action As Func(Of T), Optional count As Integer = 3) As T
        Dim tries As Integer
Again:  Try
            Return action()
        Catch ex As IO.IOException When tries < count
            tries += 1
            lastError = ex
        Catch ex As Exception
            Throw New InvalidOperationException("It does not work: " & ex.Message, ex)
        Finally
            Log("tried {0} times", tries)
        End Try
        GoTo Again
    End Function

    Sub Bits()
        Dim a = &HFF And &B1010 Or &O17, b As Long = a << 3, c = Not a Xor CInt(b >> 1)
        Dim matrix(,) As Double = {{1, 0}, {0, 1.5}}, jagged()() As Integer = New Integer(1)() {}
        For i = 0 To UBound(matrix, 1)
            For j = 0 To UBound(matrix, 2) Step 1
                matrix(i, j) ^= 2
        Next j, i
        Dim point As (X As Integer, Y As Integer) = (1, 2)
        Dim check = Function(x As Integer?) x.HasValue AndAlso x.Value <> 0
        If check(a) Then Log("yes") Else Log("no")
        If a = 1 Then
            Log("1")
        Else If a = 2 Then
            Log("2")
        End If
        Using stream = IO.File.OpenRead("a"), reader As New IO.StreamReader(stream)
            While Not reader.EndOfStream
                Dim line = reader.ReadLine() : If line = "" Then Continue While
                Log(line)
            End While
        End Using
    End Sub
End Module

Public Structure Money
    Implements IComparable(Of Money)
    Public Amount As Decimal
    Public Currency As String

    Public Sub New(amount As Decimal, Optional currency As String = "EUR")
        Me.Amount = amount : Me.Currency = currency
    End Sub
    Public Shared Operator +(left As Money, right As Money) As Money
        Return New Money(left.Amount + right.Amount, left.Currency)
    End Operator
    Public Shared Widening Operator CType(value As Decimal) As Money
        Return New Money(value)
    End Operator
    Public Shared Operator =(left As Money, right As Money) As Boolean
        Return left.Amount = right.Amount AndAlso left.Currency = right.Currency
    End Operator
    Public Shared Operator <>(left As Money, right As Money) As Boolean
        Return Not left = right
    End Operator
    Default Public ReadOnly Property Part(index As Integer) As Integer
        Get
            Return CInt(Amount.ToString().Split("."c)(index))
        End Get
    End Property
    Public Function CompareTo(other As Money) As Integer Implements IComparable(Of Money).CompareTo
        Return Amount.CompareTo(other.Amount)
    End Function
End Structure

Friend MustInherit Class Shape
    Protected MustOverride Function Area() As Double
    Public MustOverride Property Name As String
    Public Overridable Sub Draw()
    End Sub
    Shared ReadOnly all As New List(Of Shape)
    Class Circle
        Inherits Shape
        Private radius!
        Protected Overrides Function Area() As Double
            Return Math.PI * radius ^ 2
        End Function
        Public Overrides Property Name As String
    End Class
    Event Moved(sender As Shape)
End Class
