/*
 * Seats the cafe's visible students on furniture by matching the states a student can attach to
 * with the states a piece offers. AttachCharacters takes pieces in random order until pieces or
 * students run out, and tries the kinds of place on each piece in a fixed order. Whoever is seated
 * leaves the shared student list, so later places choose from those who remain. The finished map,
 * keyed by the server id of the piece, goes to the furniture loader in one assignment. SetLoaders
 * has to come first: without a furniture loader, both attaching and unattaching do nothing.
 */
namespace Zorv.Screens;

using Seats = Dictionary<FurnitureObject.FurnitureTimelineType, List<CafeCharacter>>;

/// <summary>Gives each student a seat: students and furniture that know the same states find each other, differently each time.</summary>
public sealed class FurnitureInteractionPopulator : Behaviour
{
    private readonly PseudoRandom random = new();
    private CafeCharacterLoader characterLoader = null!;
    private CafeFurnitureLoader furnitureLoader = null!;

    public void SetLoaders(CafeCharacterLoader cLoader, CafeFurnitureLoader fLoader)
    {
        characterLoader = cLoader;
        furnitureLoader = fLoader;
    }

    public void UnattachCharacters()
    {
        if (furnitureLoader != null)
            furnitureLoader.FurnitureTocharacters = null;
    }

    public void AttachCharacters()
    {
        if (furnitureLoader == null)
            return;
        UnattachCharacters();
        // ToList makes a copy, so taking seated students out of it leaves the loader's own
        // candidates alone.
        var students = characterLoader.AttachFurnitureCandidates.Where(static student => student.SceneObject.ActiveSelf).ToList();
        var pieces = furnitureLoader.GetAttachCandidate();
        Dictionary<long, Seats> seated = [];
        while (pieces.Count > 0 && students.Count > 0)
        {
            var index = random.Next(0, pieces.Count);
            var piece = pieces[index];
            pieces.RemoveAt(index);
            // Passes over a piece that none of the remaining students can use, before it gets an
            // entry. Passing this test is no promise of a seat, as a required place may match
            // while its companion place finds nobody.
            if (!piece.AvailableCharacterStates.Exists(offer => students.Exists(student => student.CanAttachState(offer.State))))
                continue;
            var seats = seated[piece.ServerId] = [];
            // A group seated as Only has the piece to itself, so the other kinds are not tried.
            // Add needs the required places filled, while Make is tried either way.
            if (SeatAll(piece, FurnitureObject.FurnitureTimelineType.Only, students, seats))
                continue;
            if (SeatRequired(piece, students, seats))
                SeatAll(piece, FurnitureObject.FurnitureTimelineType.Add, students, seats);
            SeatAll(piece, FurnitureObject.FurnitureTimelineType.Make, students, seats);
        }
        // A piece without a user after all goes on by itself.
        foreach (var (id, seats) in seated)
            if (seats.Count == 0)
                seated.Remove(id);
        furnitureLoader.FurnitureTocharacters = seated;
    }

    private static IEnumerable<string> Offers(FurnitureVisual piece, FurnitureObject.FurnitureTimelineType type) =>
        piece.AvailableCharacterStates.Where(offer => offer.Type == type).Select(static offer => offer.State);

    /// <summary>All that know a state take part. Of those that leave no room for others, the first that finds somebody.</summary>
    private bool SeatAll(FurnitureVisual piece, FurnitureObject.FurnitureTimelineType type, List<CafeCharacter> students, Seats seats)
    {
        var chosen = new List<CafeCharacter>();
        // The random key shuffles the states, which decides which Only state wins when several
        // could find somebody.
        foreach (var state in Offers(piece, type).OrderBy(_ => random.Next()).ToArray())
        {
            if (type == FurnitureObject.FurnitureTimelineType.Only && chosen.Count > 0)
                break;
            chosen.AddRange(students.FindAll(student => student.CanAttachState(state)));
            // Done after each state, so a student who knows two of them is chosen once.
            students.RemoveAll(chosen.Contains);
        }
        return Seat(piece, type, chosen, seats);
    }

    /// <summary>All places or none: they are found first, since one student may be the only one for two of them.</summary>
    private static bool SeatRequired(FurnitureVisual piece, List<CafeCharacter> students, Seats seats)
    {
        var states = Offers(piece, FurnitureObject.FurnitureTimelineType.Req).ToArray();
        var chosen = new List<CafeCharacter>();
        if (states.Length == 0 || !Find(0))
            return false;
        students.RemoveAll(chosen.Contains);
        return Seat(piece, FurnitureObject.FurnitureTimelineType.Req, chosen, seats);

        // Searches with backtracking; chosen[i] fills states[i]. With places A and B, student 1
        // knowing both and student 2 only A, it first puts 1 on A, finds nobody for B, takes 1
        // back, then puts 2 on A and 1 on B. On failure chosen is empty again and students is
        // untouched.
        bool Find(int place)
        {
            if (place == states.Length)
                return true;
            foreach (var student in students)
            {
                if (chosen.Contains(student) || !student.CanAttachState(states[place]))
                    continue;
                chosen.Add(student);
                if (Find(place + 1))
                    return true;
                chosen.RemoveAt(chosen.Count - 1);
            }
            return false;
        }
    }

    private static bool Seat(FurnitureVisual piece, FurnitureObject.FurnitureTimelineType type, List<CafeCharacter> chosen, Seats seats)
    {
        if (chosen.Count == 0)
            return false;
        foreach (var student in chosen)
            student.OnAttachFurniture(piece);
        seats[type] = chosen;
        return true;
    }
}
