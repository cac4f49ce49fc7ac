namespace Zorv.LocalServer;

/// <summary>
/// One call while it is settled: its caller, its time, and the books that it opens. What a rule changes is stored when the rule has
/// ended, or not at all.
/// </summary>
public sealed partial class ServerCall
{
    private readonly Dictionary<string, Page> pages = [];

    public ServerCall(GameServer server, ServerSession? session, DateTime now)
    {
        Server = server;
        Session = session;
        Now = now;
        Ledger = new Ledger(this);
        Deeds = new Deeds(this);
    }

    public GameServer Server { get; }

    public AccountStore Store => Server.Store;

    public DateTime Now { get; }

    /// <summary>Null on the way to a login.</summary>
    public ServerSession? Session { get; private set; }

    public long Account => Session?.Account ?? 0;

    public SessionKey? Key => Session == null ? null : new SessionKey { AccountServerId = Session.Account, ZorvToken = Session.Token };

    /// <summary>What the caller pays, gets and owns.</summary>
    public Ledger Ledger { get; }

    internal Deeds Deeds { get; }

    public IPseudoRandomService Random => Server.Random;

    public void Enter(ServerSession session)
    {
        Session = session;
        pages.Clear();
    }

    /// <summary>Only to look at.</summary>
    public T Read<T>(Book<T> book) where T : class, new() => (T)Open(book).Content;

    /// <summary>Another account's, only to look at. The caller's own may have changed in this call.</summary>
    public T ReadOf<T>(long account, Book<T> book) where T : class, new() =>
        account == Account ? Read(book) : Store.Read<T>(account, book.Name) ?? new T();

    /// <summary>To write in.</summary>
    public T Change<T>(Book<T> book) where T : class, new()
    {
        var page = Open(book);
        page.IsChanged = true;
        return (T)page.Content;
    }

    /// <summary>A new page in place of the old one.</summary>
    public void Write<T>(Book<T> book, T content) where T : class, new() =>
        pages[book.Name] = new Page(book.IsShared, content) { IsChanged = true };

    private Page Open<T>(Book<T> book) where T : class, new()
    {
        if (!pages.TryGetValue(book.Name, out var page))
            pages[book.Name] = page = new Page(book.IsShared, Store.Read<T>(book.IsShared ? 0 : Account, book.Name) ?? new T());
        return page;
    }

    public long NextNumber() => Change(Books.Numbering).Next();

    /// <summary>
    /// Missions, counters and badges follow from it when the rule has ended. `of` says of what, where a mission may ask for something
    /// particular.
    /// </summary>
    public void Did(MissionCompleteConditionType deed, long amount = 1, long of = 0) => Deeds.Add(deed, amount, of);

    internal void SavePages()
    {
        foreach (var (name, page) in pages)
            if (page.IsChanged)
                Store.Write(page.IsShared ? 0 : Account, name, page.Content);
    }

    private sealed class Page(bool isShared, object content)
    {
        public bool IsShared => isShared;

        public object Content => content;

        public bool IsChanged { get; set; }
    }
}
