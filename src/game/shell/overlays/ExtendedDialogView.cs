using Vorel.Flow;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>A dialog that fits its texts into their bounds.</summary>
public class ExtendedDialogView : DialogView
{
    public override void SetText(WorldText? textMesh, string text)
    {
        if (textMesh == null) return;
        if (textMesh.Node.Get<BoundedText>() is { } bounded) bounded.UpdateText(text);
        else base.SetText(textMesh, text);
    }
}
