namespace Vorel.UI.Components.Text;

/// <summary>Displays numbers and texts in a label.</summary>
public class DataInfoTextView : Component
{
    [Stored] public WorldText TextMesh = null!;

    public virtual void UpdateView(int data) => UpdateText(FormatData(data));
    public virtual void UpdateView(string data) => UpdateText(FormatData(data));
    public virtual void UpdateView(float data) => UpdateText(FormatData(data));
    protected virtual string FormatData(int data) => data.ToString();
    protected virtual string FormatData(string data) => data;
    protected virtual string FormatData(float data) => data.ToString();
    public void UpdateText(string text) => TextMesh.Text = text;
}
