namespace Engine.Canvases;

/// <summary>Shows what is chosen; pressed, it opens a list of all options.</summary>
public class DropDown : Choice
{
    [Stored] int chosen;
    readonly List<Node> items = [];
    Node? veil;

    public List<string> Options = [];

    /// <summary>Shows the chosen option.</summary>
    public Words? Caption;

    /// <summary>Hidden until it opens. Somewhere in it lies Item, which is copied for each option.</summary>
    public Node? List;
    public Button? Item;
    public Signal<int> Changed = new();

    public int Chosen
    {
        get => chosen;
        set
        {
            value = Math.Clamp(value, 0, Math.Max(0, Options.Count - 1));
            bool isOther = chosen != value;
            chosen = value;
            Watch();
            if (isOther) Changed.Fire(value);
        }
    }

    public bool IsOpen => veil is { Exists: true };

    internal override void Watch()
    {
        base.Watch();
        if (Caption.IfExists() is { } caption) caption.Text = chosen < Options.Count ? Options[chosen] : "";
    }

    internal override void WentLive()
    {
        base.WentLive();
        List.IfExists()?.Active = false;
    }

    internal override void WentStill()
    {
        base.WentStill();
        Close();
    }

    public override void OnClick(Tap tap) => Open();
    public override void OnSubmit() => Open();

    public void Open()
    {
        if (!CanAct || IsOpen || List.IfExists() is not { } list || Item.IfExists() is not { } item) return;
        // a tap anywhere else closes it
        var top = Node.FindUp<Canvas>()?.Node ?? Node;
        veil = new Node("Veil", top, rect: true) { Layer = Node.Layer };
        veil.Rect!.Fill();
        veil.Add<Picture>().Color = new(0, 0, 0, 0);
        var away = veil.Add<Button>();
        away.Links.IsNone = true;
        away.Clicked.Add(Close);

        home = list.Parent;
        list.Active = true;
        list.SetParent(top);                         // above all else
        item.Node.Active = false;
        for (int i = 0; i < Options.Count; i++)
        {
            int index = i;
            var copy = Copy(item, item.Node.Parent);
            copy.Node.Name = Options[i];
            copy.Node.Active = true;
            if (copy.Node.Find<Words>() is { } words) words.Text = Options[i];
            copy.Clicked.Add(() => { Close(); Chosen = index; });
            items.Add(copy.Node);
            if (i == chosen) copy.Select();
        }
        // a long list near the lower edge moves up
        Layout.Rebuild(list);
        float below = top.Rect!.Area.Y - top.ToLocal(list.Rect!.Corners()[0]).Y;
        place = list.LocalPosition;
        if (below > 0) list.LocalPosition += new Vector3(0, below, 0);
    }
    Vector3 place;
    Node? home;

    public void Close()
    {
        if (!IsOpen) return;
        Destroy(veil);
        veil = null;
        foreach (var item in items) Destroy(item);
        items.Clear();
        if (List.IfExists() is { } list)
        {
            list.Active = false;
            list.LocalPosition = place;
            if (home.IfExists() is { } old) list.SetParent(old);
        }
        if (IsLive) Select();
    }
}
