using State = Velmora.eStoryModeFailPayoffStateId;

namespace Velmora.Stage;

/// What follows a ride: white, and the next one.
sealed class RidePayoffs : StageModule
{
    public override void Register(Catalogue c)
    {
        foreach (string name in (string[])["StoryModeSuccessPayoff", "StoryModeFailPayoff"]) c.Template("Prefabs/Payoffs/" + name, () => Make(name));
    }

    static Node Make(string name)
    {
        var root = new Node(name);
        var payoff = root.Add<StoryModeFailPayoffContext>();
        var white = new Node("White", root) { LocalScale = V(4000, 2000, 1) }.Add<MeshRenderer>();
        (white.Mesh, white.SharedMaterial, white.Order) = (Mesh.Quad, new Material(Shader.Find("cover")!) { Name = "White" }, 2000);
        white.SharedMaterial.Set("_Color", new Color(1, 1, 1, 0));
        payoff.m_WhiteRenderer = white;
        Add<StoryModeFailPayoffResetState>(State.DOUBLE_EMBERS_STATE);
        Add<StoryModeFailPayoffResetState>(State.POPUP_STATE);
        Add<StoryModeFailPayoffEndState>(State.END_STATE);
        Ui.Finish(root);
        return root;

        void Add<T>(State id) where T : StoryModeFailPayoffState, new()
        {
            var it = new Node(id.Value, root).Add<T>();
            it.m_StoryModeFailPayoffStateId = id.Value;
            payoff.States.Add(it);
        }
    }
}
