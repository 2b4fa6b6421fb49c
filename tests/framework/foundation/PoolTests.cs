using Engine;
using Vorel.Commands;
using Vorel.Patterns.Pooling;
using Vorel.Patterns.Pooling.Generic;

namespace Velmora.Tests.Framework.Foundation;

public sealed class PoolTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    [Fact]
    public void Released_objects_are_handed_out_again()
    {
        var log = new List<string>();
        var pool = new Pool<object>(() => new object(), _ => log.Add("create"), _ => log.Add("get"), _ => log.Add("release"));
        object first = pool.Get();
        pool.Release(first);
        Assert.Same(first, pool.Get());
        Assert.Equal(["create", "get", "release", "get"], log);
        pool.Release(first);
        var error = Assert.Throws<Exception>(() => pool.Release(first));
        Assert.Equal("Attempted to release an object that is already released to Pool.", error.Message);
        pool.Fill(3);
        Assert.Equal((3, 3, 0), (pool.CountAll, pool.CountInactive, pool.CountActive));

        var empty = new Pool<object?>();
        Assert.Empty(empty.Get(2));
        Assert.Equal(2, empty.CountAll);
    }

    [Fact]
    public void Pooled_nodes_stay_below_their_container()
    {
        var template = new Node("Puff") { Active = false };
        var pool = new Node("Owner").Add<GameObjectPool>();
        pool.Template = template;
        pool.ContainerName = "Puffs";
        var puff = pool.Get();
        Assert.Equal(("Puff", true), (puff.Name, puff.ActiveInTree));
        Assert.Null(puff.Parent);

        puff.Get<GameObjectPoolTag>()!.Release();
        Assert.Equal(("Puffs", false), (puff.Parent!.Name, puff.Active));
        Assert.Same(puff, pool.Get());
    }

    [Fact]
    public void A_pool_fills_over_real_time_while_game_time_is_stopped()
    {
        var pool = new Node("Owner").Add<GameObjectPool>();
        pool.TemporalFill(3, 0.5f);
        pool.TemporalFill(1, 0.5f);
        Time.Slow(pool, 0);
        game.Frame(40);
        Assert.Equal(1, pool.CountAll);
        game.Frame(200);
        Assert.Equal(3, pool.CountAll);
    }

    sealed class SetFirstItem(List<int> list, int value) : SetPrivateValueCommand<List<int>, int>(list, value, () => list[0], it => list[0] = it);

    [Fact]
    public void Commands_can_be_undone_and_redone()
    {
        List<int> list = [3];
        var invoker = new CommandInvoker();
        invoker.Execute(new SetFirstItem(list, 5));
        invoker.Execute(new SetFirstItem(list, 7));
        invoker.RevertPrevious();
        Assert.Equal(5, list[0]);
        invoker.ExecuteNext();
        Assert.Equal(7, list[0]);
        Assert.False(invoker.HasNext);
        invoker.RevertPrevious();
        invoker.RevertPrevious();
        Assert.Null(invoker.RevertPrevious());
        Assert.Equal(3, list[0]);
        invoker.Execute(new SetFirstItem(list, 9));
        Assert.Null(invoker.ExecuteNext());
    }
}
