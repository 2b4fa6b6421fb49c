namespace Velmora.Stage;

/// <summary>The ways between the screens of the hub: through clouds and sky to the great tree, past a hedge of flowers to the trophies.</summary>
sealed class TransitionTemplates : StageModule
{
    const string Sky = "Textures/Transition/Sky", Clouds = "Textures/Transition/Clouds", Hedge = "Textures/Transition/Hedge";
    const int Across = 1366, High = 768;
    const float Wide = 2600, HalfScreen = 384, Reach = 1152, Near = -95, Viewer = -2500;       // the fairy looks at the ends: so one sees her face

    public override void Register(Catalogue c)
    {
        c.Picture(Sky, Across, High, PaintSky);
        c.Picture(Clouds, 1024, 256, canvas =>
        {
            using var soft = SkiaSharp.SKMaskFilter.CreateBlur(SkiaSharp.SKBlurStyle.Normal, 2.5f);
            using var softer = SkiaSharp.SKMaskFilter.CreateBlur(SkiaSharp.SKBlurStyle.Normal, 11);
            for (int row = 0; row < 4; row++)      // three rows share one light, so that no ball stands out; a few lumps in front have their own
                for (int i = -1; i <= 16; i++)
                {
                    int number = (i + 16) % 16;
                    if (row == 3 && number % 3 > 0) continue;
                    float r = (row == 3 ? 30 : 46) + 24 * Hash(number + row * 31), x = i * 64 + row * 21, y = 128 + ((float[])[34, -34, 0, -18])[row];
                    using var puff = row == 3
                        ? Brush.Down(y - r, y + r, (0, Brush.Ink(0xFFFFFF)), (0.7f, Brush.Ink(0xFFFFFF, 0)))
                        : Brush.Down(40, 240, (0, Brush.Ink(0xFFFFFF)), (0.45f, Brush.Ink(0xF6F2FE)), (1, Brush.Ink(0xCFC6EE)));
                    puff.MaskFilter = row == 3 ? softer : soft;
                    canvas.DrawCircle(x, y, r, puff);
                }
        });
        c.Picture(Hedge, 1024, 256, canvas =>
        {
            for (int i = 0; i < 330; i++)
            {
                float x = 1024 * Hash(i), y = 128 + (Hash(i + 500) - 0.5f) * 150, angle = 360 * Hash(i + 900), length = 46 + 22 * Hash(i + 70);
                int ink = ((int[])[0x4F9A4A, 0x6CB454, 0x8CC862, 0x3F8450])[i & 3];
                for (int side = -1; side <= 1; side++) Frames.Leaf(canvas, x + side * 1024, y, angle, length, ink);
            }
            for (int i = 0; i < 18; i++)
            {
                float y = 128 + (Hash(i + 40) - 0.5f) * 110;
                int ink = ((int[])[0xFF9FCA, 0xFFF4F8, 0xFFC86A])[i % 3];
                Icons.Draw(canvas, "petal", 28 + i * 57, y, 18 + 7 * Hash(i), ink, ink);
            }
        });
        c.Template(TreetopView.TRANSITION_PREFAB_PATH, ThroughTheSky);
        c.Template(TrophyMenuView.TROPHY_MENU_TRANSITION_PREFAB_PATH, PastTheHedge);
    }

    // One screen of air: far clouds, near clouds, petals on the wind. It repeats to all sides.
    static void PaintSky(SkiaSharp.SKCanvas canvas)
    {
        using var air = Brush.Down(0, High, (0, Brush.Ink(0x8CC8F4)), (0.5f, Brush.Ink(0xC4E4FA)), (1, Brush.Ink(0x8CC8F4)));
        canvas.DrawRect(0, 0, Across, High, air);
        SkyInks near = new(0, 0, 0, 0xFFFFFF, 0xB8BEEC, false), far = near with { Cloud = 0xE0F0FD, Foot = 0xB4D4F4 };
        foreach (var (x, y, size, inks) in ((float, float, float, SkyInks)[])[(90, 60, 0.55f, far), (700, 130, 0.7f, far), (1180, 330, 0.6f, far), (420, 420, 0.5f, far),
            (860, 640, 0.65f, far), (330, 240, 1.55f, near), (1120, 190, 1.05f, near), (800, 480, 1.35f, near), (160, 640, 1.2f, near), (1250, 720, 1.7f, near)])
            Everywhere(() => SkyPicture.Cloud(canvas, x, y, size, inks, false, (int)(x + y)));
        for (int i = 0; i < 14; i++)
            Everywhere(() => Frames.Leaf(canvas, Across * Hash(i + 300), High * Hash(i + 400), 360 * Hash(i + 500),
                17 + 13 * Hash(i + 600), ((int[])[0xFF8CBE, 0xFFB4D4, 0xFFF0F6])[i % 3], hasVein: false));

        void Everywhere(Action paint)
        {
            for (int x = -1; x <= 1; x++)
                for (int y = -1; y <= 1; y++)
                {
                    canvas.Save();
                    canvas.Translate(x * Across, y * High);
                    paint();
                    canvas.Restore();
                }
        }
    }

    static Node At(Node parent, string name, float y, float z = 0) => new(name, parent) { LocalPosition = V(0, y, z) };

    static MeshRenderer Band(Node parent, string name, string picture, float y, float z, float height, float columns, float rows = 1)
    {
        var it = Ui.Quad(At(parent, name, y, z));
        it.Node.LocalScale = V(Wide, height, 1);
        var texture = Resources.Need<Texture>(picture)!;
        texture.Repeats = true;
        it.SharedMaterial!.Picture = texture;
        it.SharedMaterial.PictureScale = new(columns, rows);
        return it;
    }

    // Both ends and the picture of the screen that was left, at the end where the way begins.
    static void Ends(BaseTransitionController it, float reach)
    {
        (it.m_UpwardTarget, it.m_DownwardTarget) = (At(it.Node, "Up", reach, Viewer), At(it.Node, "Down", -reach, Viewer));
        it.m_UpwardScreenshotRenderer = PopupBackdrop.Sheet(At(it.Node, "UpPicture", reach), "Picture", Near + 1);
        it.m_DownwardScreenshotRenderer = PopupBackdrop.Sheet(At(it.Node, "DownPicture", -reach), "Picture", Near + 1);
    }

    static Node ThroughTheSky()
    {
        var root = new Node("TransitionController");
        var it = root.Add<TransitionController>();
        Ends(it, Reach);
        it.m_TransitionTarget = At(root, "Middle", 0);
        it.m_HorizontalScrollSpeed = 60;
        it.m_ScrollController = new Node("Sky", root).Add<ParallaxScrollController>();
        it.m_ScrollController.m_VerticalTextureTiling = 2;                                  // one screen's height for each repeat
        float high = 2 * (Reach - HalfScreen);
        var sky = Band(it.m_ScrollController.Node, "Air", Sky, 0, Near, high, Wide / it.m_ScrollController.ScrollWidth,
            high / it.m_ScrollController.ScrollHeight);
        it.m_ScrollController.m_ParallaxScrollers = [sky.Node.Add<ParallaxTextureScroller>()];

        // clouds lie over the edge between a screen and the sky; cleared, they are in the sky
        const float edge = Reach - HalfScreen, away = 195;
        (it.m_UpwardOverlayInTarget, it.m_UpwardOverlayOutTarget) = (At(root, "UpIn", edge), At(root, "UpOut", edge - away));
        (it.m_DownwardOverlayInTarget, it.m_DownwardOverlayOutTarget) = (At(root, "DownIn", -edge), At(root, "DownOut", away - edge));
        it.m_UpwardOverlay = Band(root, "UpClouds", Clouds, edge, Near - 2, 360, 2.2f).Node;
        it.m_DownwardOverlay = Band(root, "DownClouds", Clouds, -edge, Near - 3, 360, 2.2f).Node;
        it.m_ProgressionShaderController = GladeAir.Tint(root, 2, "Air", "Clouds");
        // between sky and eye there is little room
        it.m_FairyAnchor = new Node("Fairy", root) { LocalPosition = V(190, 0, -145), LocalScale = V(1, 1, 0.3f) };
        Ui.Finish(root);
        return root;
    }

    static Node PastTheHedge()
    {
        var root = new Node("TrophyTransitionController");
        var it = root.Add<TrophyTransitionController>();
        Ends(it, HalfScreen);
        it.m_TransitionPanel = At(root, "Panel", 0, Near - 2);
        it.m_TransitionRenderer = Band(it.m_TransitionPanel, "Hedge", Hedge, 0, 0, 330, 2.2f);
        Ui.Finish(root);
        return root;
    }
}
