/*
 * Sends one call for each way in which it can end and checks what its caller hears. `Ends` lists
 * the faults with the error and task state that each must lead to. `StockTask` turns its end into
 * a `StockMessage` and counts how often it was told to let go. The test logs in, sets the fault,
 * sends the task and runs frames until the task is gone.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Whatever becomes of a call, its caller hears of it once, and what it held is free.</summary>
[Collection(World.Collection)]
public sealed class CallEndTests
{
    /// <summary>
    /// A message type of its own, so that the listeners below hear this task alone.
    /// </summary>
    private sealed class StockMessage(WebAPIErrorCode error, ItemListResponse? response) : AnswerMessage<ItemListResponse>(error, response);

    private sealed class StockTask : SessionTask<ItemListRequest, ItemListResponse>
    {
        public int Releases { get; private set; }

        protected override ItemListRequest BuildRequest() => new();

        protected override BaseMessage Ended(WebAPIErrorCode error, ItemListResponse? answer) => new StockMessage(error, answer);

        protected override void Release() => Releases++;
    }

    /// <summary>
    /// Error and state are separate: an answer that could be read makes the task a success even if
    /// it carries a refusal, and only a missing or unreadable one makes it fail. A null fault
    /// leaves the answer as it is.
    /// </summary>
    public static TheoryData<string, WireFault?, WebAPIErrorCode, TaskState> Ends => new()
    {
        { "granted", null, WebAPIErrorCode.None, TaskState.Success },
        { "refused", WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost), WebAPIErrorCode.AccountCurrencyCannotAffordCost,
            TaskState.Success },
        { "another call's answer", new WireFault.Other("""{"protocol":"Mail_List","packet":"{}"}"""), WebAPIErrorCode.InvalidProtocol,
            TaskState.Success },
        { "unreadable", new WireFault.Other("<html>proxy</html>"), WebAPIErrorCode.APITimeoutError, TaskState.Failed },
        { "cut off", new WireFault.Dropped(), WebAPIErrorCode.APITimeoutError, TaskState.Failed },
        { "abandoned", new WireFault.Silence(), WebAPIErrorCode.APITimeoutError, TaskState.Failed },
    };

    [Theory]
    [MemberData(nameof(Ends), DisableDiscoveryEnumeration = true)]
    public async Task Every_end_is_told_once_and_frees_what_was_held(string end, WireFault? fault, WebAPIErrorCode told, TaskState state)
    {
        using var world = new World();
        await using var play = new Play(world);
        play.LogIn();
        // Set after the login, which would otherwise be spoiled too.
        play.Server.Spoil = _ => fault;
        var (codes, ends) = (new List<WebAPIErrorCode>(), new List<TaskState>());
        // The newest hears first: its fault must neither silence the other one nor undo the call.
        MessagingSystem.Instance.AttachListener<StockMessage>(message =>
        {
            codes.Add(((StockMessage)message).Error);
            return true;
        });
        MessagingSystem.Instance.AttachListener<StockMessage>(static _ => throw new InvalidOperationException("listener"));

        var task = NetworkTaskManager.CreateTask<StockTask>();
        NetworkTaskManager.Request(task, ends.Add);
        // Silence brings no end by itself. A few frames let the call get on its way before the
        // session is cleared under it.
        if (end == "abandoned")
        {
            world.Frames(5);
            GameSessionManager.Instance.ClearAllSession();
        }
        // The variable is never assigned again; it equals null once the engine counts the task as
        // destroyed. Its `Releases` can still be read afterwards.
        Assert.True(world.Until(() => task == null), end);
        Assert.Equal([told], codes);
        Assert.Equal([state], ends);
        // A granted call has used what it held, so only the other ends release it, and just once.
        Assert.Equal(told == WebAPIErrorCode.None ? 0 : 1, task.Releases);
    }
}
