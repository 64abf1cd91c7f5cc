' Customers: list, details, printing.        Last change: see the log
Option Strict Off
Option Explicit On
Imports System.Data
Imports VB = Basic.Runtime

Friend Class frmCustomer
	Inherits Form
#Region "Generated"
	Public Sub New()
		MyBase.New()
		If m_DefInstance Is Nothing Then
			If m_InitializingDefInstance Then
				m_DefInstance = Me
			Else
				Try 
					'For the start-up form, the first instance created is the default instance.
					If System.Reflection.Assembly.GetExecutingAssembly.EntryPoint.DeclaringType Is Me.GetType Then
						m_DefInstance = Me
					End If
				Catch
				End Try
			End If
		End If
		'This call is required by the designer.
		InitializeComponent()
	End Sub
	Protected Overloads Overrides Sub Dispose(ByVal Disposing As Boolean)
		If Disposing Then
			If Not components Is Nothing Then
				components.Dispose()
			End If
		End If
		MyBase.Dispose(Disposing)
	End Sub
	Private components As System.ComponentModel.IContainer
	Public ToolTip1 As ToolTip
	Public WithEvents cmdSave As Button
	Public WithEvents _txtField_0 As TextBox
	Public WithEvents txtField As TextBoxArray
	<System.Diagnostics.DebuggerStepThrough()> Private Sub InitializeComponent()
		Dim resources As System.Resources.ResourceManager = New System.Resources.ResourceManager(GetType(frmCustomer))
		Me.components = New System.ComponentModel.Container()
		Me.ToolTip1 = New ToolTip(components)
		Me.cmdSave = New Button
		CType(Me.txtField, System.ComponentModel.ISupportInitialize).BeginInit()
		Me.Text = "Customers"
		Me.ClientSize = New Size(592, 466)
		Me.Location = New Point(4, 23)
		Me.Controls.AddRange(New Control() {Me.cmdSave, Me._txtField_0})
		Me.cmdSave.Name = "cmdSave" : Me.cmdSave.TabIndex = 3
		AddHandler cmdSave.Enter, AddressOf Me.AnyControl_Enter
	End Sub
#End Region

  Private Const MAX_ROWS As Short = 500, TITLE$ = "Customers"
  Private mlngID&, mblnDirty As Boolean
Dim rsCust As Recordset
    Dim aNames(), aTotals(MAX_ROWS, 2) As String
  Public Event RowChanged(ByVal Row As Integer, ByRef Cancel As Boolean)

    Private Sub cmdSave_Click(ByVal eventSender As Object, ByVal eventArgs As EventArgs) Handles cmdSave.Click
    On Error GoTo ErrHandler
    Dim i As Integer, strSQL As String, blnOK
        Dim Order As Integer : Order = 1
    
    If Not ValidateAll() Then Exit Sub
    If txtField(0).Text = "" Then MsgBox("Please enter a name.", vbExclamation, TITLE) : txtField(0).Focus() : Exit Sub
    strSQL = "UPDATE Customers SET Name = '" & Replace(txtField(0).Text, "'", "''") & "', " & _
             "City = '" & txtField(1).Text & "' " & _
             "WHERE ID = " & mlngID    ' never without it

    For i = 0 To 5
      If i = 3 Then GoTo NextField
      Select Case i
      Case 0 : aTotals(i, 0) = UCase$(txtField(i).Text)
      Case 1, 2
        aTotals(i, 0) = txtField(i).Text
      Case Is > 4
        aTotals(i, 1) = VB.Format(Now, "dd.mm.yyyy")
      Case Else
        ' nothing
      End Select
NextField:
    Next i

    With rsCust
        .Filter = "ID = " & mlngID
        If .EOF And .BOF Then
            .AddNew()
            !ID = mlngID
        End If
        !Name = txtField(0).Text
        .Fields("City").Value = IIf(Len(txtField(1).Text) = 0, System.DBNull.Value, txtField(1).Text)
        Do While Not .EOF
            If Err.Number <> 0 Then Exit Do
            .MoveNext()
        Loop
    End With
    RaiseEvent RowChanged(i, blnOK)
    mblnDirty = False
CleanUp:
    On Error Resume Next
    rsCust.Close()
    Exit Sub
ErrHandler:
    Select Case Err.Number
        Case 3021: Resume Next
        Case 70
            Call LogError("cmdSave", Err.Description)
            Resume CleanUp
    End Select
    MsgBox(Err.Description & vbCrLf & "(" & Err.Number & ")")
    End Sub

Private Function ValidateAll() As Boolean
Dim c As Control
    For Each c In Me.Controls
        If TypeOf c Is TextBox Then
            If Trim(c.Text) = vbNullString And c.Tag <> "" Then
                ValidateAll = False
                Exit Function
            ElseIf Len(c.Text) > 50 Then
                c.Text = VB.Left(c.Text, 50)
            Else : c.ForeColor = Color.Black
            End If
        End If
    Next c
    ValidateAll = True
End Function

    Rem  Old way to split a line. Do not touch!
    Public Sub SplitLine(ByRef sLine As String, ByRef sParts() As String, Optional ByVal sSep As String = ";")
        Dim p%, n%
        ReDim sParts(0)
        p = InStr(sLine, sSep)
        While p > 0
            ReDim Preserve sParts(n)
            sParts(n) = Mid$(sLine, 1, p - 1) : n = n + 1
            Mid(sLine, 1, 1) = " "
            sLine = Mid(sLine, p + Len(sSep))
            p = InStr(sLine, sSep)
        End While
        Erase aNames
    End Sub

    Private Sub AnyControl_Enter(ByVal sender As Object, ByVal e As EventArgs)
        If TypeOf sender Is TextBox Then DirectCast(sender, TextBox).SelectAll()
    End Sub

    Public Property Dirty() As Boolean
        Get
            Return mblnDirty
        End Get
        Set(ByVal Value As Boolean)
            If Value And Not mblnDirty Then Me.Text = TITLE & " *"
            mblnDirty = Value
        End Set
    End Property
End Class
