namespace Velmora.Stage;

/// <summary>Contact sheet of the fairy's gestures.</summary>
sealed class FairySheet : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("FairySheet", () =>
    {
        var root = new Node("FairySheet");
        var camera = new Node("Eye", root) { LocalPosition = V(0, 0, -10) }.Add<Camera>();
        camera.Node.Tag = "MainCamera";
        camera.IsOrthographic = true;
        camera.Size = 1.35f;
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = ToColor(Hex(0x9FD0E8));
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
            var fairy = Copy(Resources.LoadRequired<Node>("Prefabs/FairyGuide/FairyGuide")!, Node);
            fairy.LocalPosition = V(i % 4 * 1.15f - 1.72f, i < 4 ? 0.66f : -0.66f, 0);
            fairy.Get<FairyGuide>()!.PlayAnimation(FairyGuide.ANIMATOR_KEYS[i]);
        }
    }
}
