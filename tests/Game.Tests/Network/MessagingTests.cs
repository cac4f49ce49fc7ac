/*
 * Checks the order in which the message bus calls its listeners, and what happens when they come
 * or go during a round or before a queued message is delivered. The listeners write their names
 * into one shared list, which is then compared. Queued messages need a frame of the test world to
 * arrive.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Network;

[Collection(World.Collection)]
public class MessagingTests
{
    private sealed class Bell : BaseMessage;

    private sealed class Listener(string name, List<string> heard, bool answer = true, Action? also = null)
    {
        public bool Hear(BaseMessage message)
        {
            heard.Add(name);
            also?.Invoke();
            return answer;
        }
    }

    [Fact]
    public void The_newest_hears_first_and_each_once_whoever_leaves_meanwhile()
    {
        using var world = new World();
        var bus = MessagingSystem.Instance;
        var heard = new List<string>();
        Assert.False(bus.TriggerMessage(new Bell()));
        Assert.False(bus.QueueMessage(new Bell()));
        var (a, b) = (new Listener("a", heard), new Listener("b", heard, answer: false));
        // While c is being called, it removes a, whose turn is still to come, and adds d; neither
        // may be heard in this round.
        var c = new Listener("c", heard, also: () =>
        {
            bus.DetachListener<Bell>(a.Hear);
            bus.AttachListener<Bell>(new Listener("d", heard).Hear);
        });
        foreach (var listener in new[] { a, b, c })
            Assert.True(bus.AttachListener<Bell>(listener.Hear));
        // Each b.Hear makes a new delegate, but delegates with the same target and method are
        // equal, so the second is refused.
        Assert.False(bus.AttachListener<Bell>(b.Hear));
        Assert.False(bus.TriggerMessage(new Bell()));
        Assert.Equal(["c", "b"], heard);

        heard.Clear();
        // Queueing succeeds now although nobody listens, unlike before the first attachment; e
        // comes after the message and still hears it.
        Assert.True(bus.DetachAllListener<Bell>() && bus.QueueMessage(new Bell()));
        bus.AttachListener<Bell>(new Listener("e", heard).Hear);
        world.Frames(1);
        Assert.Equal(["e"], heard);
    }
}
