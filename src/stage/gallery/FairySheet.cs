namespace Velmora.Stage;

/// <summary>The fairy in all her gestures, side by side.</summary>
sealed class FairySheet : StageModule
{
    public override void Register(Catalogue c) => c.Scene("FairySheet", () =>
    {
        var root = new Node("FairySheet");
        var camera = new Node("Eye", root) { LocalPosition = V(0, 0, -10) }.Add<Camera>();
        camera.Node.Tag = "MainCamera";
        camera.IsFlat = true;
        camera.Size = 1.35f;
        camera.Backdrop = Backdrop.Color;
        camera.Background = Ink(Hex(0x9FD0E8));
        camera.Depth = 50;
        root.Add<FairySheetMaker>();
    });
}

sealed class FairySheetMaker : Component
{
    protected override void OnFirstFrame()
    {
        HorseSheet.HideOthers(Node);
        for (int i = 0; i < FairyGuide.ANIMATOR_KEYS.Count; i++)
        {
            var fairy = Copy(Resources.Need<Node>("Prefabs/FairyGuide/FairyGuide")!, Node);
            fairy.LocalPosition = V(i % 4 * 1.15f - 1.72f, i < 4 ? 0.66f : -0.66f, 0);
            fairy.Get<FairyGuide>()!.PlayAnimation(FairyGuide.ANIMATOR_KEYS[i]);
        }
    }
}
