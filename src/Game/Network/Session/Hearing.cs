namespace Zorv.Network;

public static class Hearing
{
    /// <summary>
    /// Reacts to every such message from now until the component's end. Only while it is active, since what comes to light refreshes
    /// itself; `evenHidden` is for those that must not miss one.
    /// </summary>
    public static void Hear<T>(this Behaviour listener, Action<T> react, bool evenHidden = false) where T : BaseMessage
    {
        MessagingSystem.Instance.AttachListener<T>(Deliver);
        listener.Destroyed += () =>
        {
            if (MessagingSystem.IsAlive)
                MessagingSystem.Instance.DetachListener<T>(Deliver);
        };

        bool Deliver(BaseMessage message)
        {
            if (message is T told && (evenHidden || listener.ActiveAndEnabled))
                react(told);
            return true;
        }
    }
}
