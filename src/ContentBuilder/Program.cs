using Zorv.ContentBuilder;

var watch = System.Diagnostics.Stopwatch.StartNew(); var a=ArtBuilder.Build(Console.WriteLine); Console.WriteLine($"{a.Count} {watch.ElapsedMilliseconds}"); return 0;
