Imports System.Linq
Imports System.Xml.Linq
Imports <xmlns:o="urn:orders">

Namespace Reports

    ''' <summary>
    ''' Writes what was ordered, as XML and as text.
    ''' </summary>
    Public Class OrderReport(Of TOrder As {Class, IOrder, New})
        Implements IReport, IDisposable

        Private ReadOnly orders As New List(Of TOrder)
        Private ReadOnly names As New Dictionary(Of Integer, String) From {
            {1, "one"},
            {2, "two"}
        }
        Public Property Title As String = "Orders" Implements IReport.Title
        Public ReadOnly Property Count As Integer
            Get
                Return orders.Count
            End Get
        End Property

        ''' <summary>Reads a file.</summary>
        Public Async Function LoadAsync(path As String, Optional token As CancellationToken = Nothing) As Task(Of Boolean)
            Dim text = Await File.ReadAllTextAsync(path, token).ConfigureAwait(False)
            Dim document = XDocument.Parse(text)
            Dim order = From row In document...<o:order>
                        Where row.@state <> "closed" AndAlso
                              CInt(row.<o:count>.Value) > 0
                        Let total = CDec(row.<o:price>.Value) * CInt(row.<o:count>.Value)
                        Order By total Descending, row.@id
                        Select Id = row.@id, total, Customer = row.Parent?.@name

            For Each item In order
                Dim from = item.Customer, take = 5
                orders.Add(New TOrder With {
                    .Id = item.Id,
                    .Total = item.total,
                    .Customer = If(from, "unknown")
                })
                If orders.Count Mod take = 0 Then Await Task.Yield()
            Next
            Return orders.Any()
        End Function

        Public Function ToXml() As XElement
            Dim stamp = #1/31/2020 8:00 PM#
            Return <o:report title=<%= Title %> date=<%= stamp.ToString("s") %>>
                       <!-- Sorted by customer -->
                       <%= From order In orders
                           Group order By order.Customer Into all = Group, Sum(order.Total)
                           Select <customer name=<%= Customer %> sum=<%= Sum %>>
                                      <%= all.Select(Function(each) <order id=<%= each.Id %>/>) %>
                                  </customer> %>
                       <end/>
                   </o:report>
        End Function

        Public Function ToText() As String
            Dim lines = orders.
                Where(Function(order) order.Total > 0).
                OrderBy(Function(order) order.Customer).
                Select(Function(order)
                           Dim name = order.Customer
                           If name.Length > 20 Then
                               name = name.Substring(0, 17) & "..."
                           End If
                           Return $"{name,-20}{order.Total:N2} ({If(order.Id, "new")})"
                       End Function).
                ToList()
            lines.ForEach(Sub(line) Console.WriteLine(line))
            AddHandler Changed, Sub(sender, e)
                                    For Each line In lines
                                        Console.WriteLine(line)
                                    Next
                                End Sub
            Return String.Join(vbLf, lines)
        End Function

        Public Custom Event Changed As EventHandler
            AddHandler(value As EventHandler)
                handlers.Add(value)
            End AddHandler
            RemoveHandler(value As EventHandler)
                handlers.Remove(value)
            End RemoveHandler
            RaiseEvent(sender As Object, e As EventArgs)
                For Each handler In handlers
                    handler(sender, e)
                Next
            End RaiseEvent
        End Event
        Private handlers As New List(Of EventHandler)

        Private Iterator Function Pages(size As Integer) As IEnumerable(Of TOrder())
            Dim start = 0
            Do Until start >= orders.Count
                Yield orders.Skip(start).Take(size).ToArray()
                start += size
            Loop
        End Function

        Public Sub Dispose() Implements IDisposable.Dispose
            SyncLock orders
                orders.Clear()
            End SyncLock
            GC.SuppressFinalize(Me)
        End Sub

        Private Class Comparer : Implements IComparer(Of TOrder)
            Public Function Compare(x As TOrder, y As TOrder) As Integer Implements IComparer(Of TOrder).Compare
                Return x.Total.CompareTo(y.Total)
            End Function
        End Class
    End Class

    Public Interface IReport
        Property Title As String
        Function ToXml() As XElement
    End Interface

    Public Enum State
        Open = 1
        <Obsolete("Never used")>
        Waiting
        Closed = Open Or 4
    End Enum
End Namespace
