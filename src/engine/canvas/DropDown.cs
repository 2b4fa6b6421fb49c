namespace Engine.Canvases;

/// <summary>Shows the selected option; when pressed, opens a list of all options.</summary>
public class DropDown : Control
{
    [Stored] int selectedIndex;
    readonly List<Node> items = [];
    Node? dismissLayer;

    public List<string> Options = [];

    /// <summary>Shows the selected option.</summary>
    public Label? Caption;

    /// <summary>Hidden until it opens. Contains Item, which is copied for each option.</summary>
    public Node? List;
    public Button? Item;
    public Signal<int> Changed = new();

    public int SelectedIndex
    {
        get => selectedIndex;
        set
        {
            value = Math.Clamp(value, 0, Math.Max(0, Options.Count - 1));
            bool hasChanged = selectedIndex != value;
            selectedIndex = value;
            UpdateVisuals();
            if (hasChanged) Changed.Fire(value);
        }
    }

    public bool IsOpen => dismissLayer is { Exists: true };

    internal override void UpdateVisuals()
    {
        base.UpdateVisuals();
        if (Caption.IfExists() is { } caption) caption.Text = selectedIndex < Options.Count ? Options[selectedIndex] : "";
    }

    internal override void Activate()
    {
        base.Activate();
        List.IfExists()?.Active = false;
    }

    internal override void Deactivate()
    {
        base.Deactivate();
        Close();
    }

    public override void OnClick(Pointer pointer) => Open();
    public override void OnSubmit() => Open();

    public void Open()
    {
        if (!CanInteract || IsOpen || List.IfExists() is not { } list || Item.IfExists() is not { } item) return;
        // a tap anywhere else closes it
        var top = Node.FindUp<Canvas>()?.Node ?? Node;
        dismissLayer = new Node("Veil", top, rect: true) { Layer = Node.Layer };
        dismissLayer.Rect!.Fill();
        dismissLayer.Add<Image>().Color = new(0, 0, 0, 0);
        var dismissButton = dismissLayer.Add<Button>();
        dismissButton.Neighbors.IsNone = true;
        dismissButton.Clicked.Add(Close);

        listParent = list.Parent;
        list.Active = true;
        list.SetParent(top);                         // on top of everything else
        item.Node.Active = false;
        for (int i = 0; i < Options.Count; i++)
        {
            int index = i;
            var copy = Copy(item, item.Node.Parent);
            copy.Node.Name = Options[i];
            copy.Node.Active = true;
            if (copy.Node.Find<Label>() is { } label) label.Text = Options[i];
            copy.Clicked.Add(() => { Close(); SelectedIndex = index; });
            items.Add(copy.Node);
            if (i == selectedIndex) copy.Focus();
        }
        // a long list near the lower edge moves up
        Layout.Rebuild(list);
        float below = top.Rect!.LocalBounds.Y - top.ToLocal(list.Rect!.Corners()[0]).Y;
        listPosition = list.LocalPosition;
        if (below > 0) list.LocalPosition += new Vector3(0, below, 0);
    }
    Vector3 listPosition;
    Node? listParent;

    public void Close()
    {
        if (!IsOpen) return;
        Destroy(dismissLayer);
        dismissLayer = null;
        foreach (var item in items) Destroy(item);
        items.Clear();
        if (List.IfExists() is { } list)
        {
            list.Active = false;
            list.LocalPosition = listPosition;
            if (listParent.IfExists() is { } old) list.SetParent(old);
        }
        if (IsLive) Focus();
    }
}
