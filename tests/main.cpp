// Runs the tests: as Google Test does, or, with --parallel, in as many processes as there are cores. They take the
// tests from one list; --gtest_shuffle and --gtest_random_seed=N give it another order. A test that crashes, hangs or
// leaks has failed; its process ends, and a new one takes the next.
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <random>
#include <thread>

#include <gtest/gtest.h>
#if __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
extern "C" const char* __asan_default_options() { return "quarantine_size_mb=48"; }  // of 256, in each of the processes
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }  // held until the process ends
#endif

namespace {

constexpr double kPatience = 300;  // seconds of the process's own time for one test: a busy machine fails no good one
constexpr double kLongest = 1200;  // seconds by the clock, for one that waits for something
constexpr int kNone = -1;

double secondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}
double now() { return secondsOf(CLOCK_MONOTONIC); }
double ownTimeOf(pid_t process) {  // 0: it has ended
    clockid_t clock;
    return clock_getcpuclockid(process, &clock) == 0 ? secondsOf(clock) : 0;
}

// What the processes share.
struct Shared {
    std::atomic<int> next, passed;
};

struct Worker {
    pid_t process = 0;
    std::FILE* output = std::tmpfile();  // of the test that runs
    struct Running {
        std::atomic<int> test;
        std::atomic<double> since, ownSince;
        void begin(int number) { since = now(), ownSince = ownTimeOf(0), test = number; }
    } * running;
};

template <class T> T* share() {
    void* memory = mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) std::perror("no shared memory"), std::exit(1);
    return new (memory) T{};
}

std::vector<std::string> allTests() {
    std::vector<std::string> names;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j)
            if (const std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name(); name.find("DISABLED_") == name.npos)
                names.push_back(name);
    }
    if (testing::GTEST_FLAG(shuffle))
        std::shuffle(names.begin(), names.end(), std::mt19937(static_cast<unsigned>(testing::GTEST_FLAG(random_seed))));
    // The one that plays in real time takes the longest, so it starts first.
    std::stable_partition(names.begin(), names.end(), [](const std::string& name) { return name.starts_with("Newcomer."); });
    return names;
}

// Whether something was left behind by all that has run in this process.
bool hasLeaks() {
#if __SANITIZE_ADDRESS__
    return __lsan_do_recoverable_leak_check();
#else
    return false;
#endif
}

bool passesAlone(const std::string& test) {
    return std::system((std::filesystem::read_symlink("/proc/self/exe").string() + " --gtest_filter=" + test).c_str()) == 0;
}

// In a process of its own: runs what is next on the list, and ends after a failure. A look for leaks takes longer than most
// tests, so there is one in the end. If there are any, each test runs once more by itself, to tell which one it was.
[[noreturn]] void work(const Worker& me, Shared& shared, const std::vector<std::string>& tests) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dup2(fileno(me.output), STDOUT_FILENO);
    dup2(fileno(me.output), STDERR_FILENO);
    std::vector<int> done;
    for (int test; (test = shared.next++) < static_cast<int>(tests.size()); done.push_back(test)) {
        std::fflush(stdout);
        if (ftruncate(STDOUT_FILENO, 0) != 0 || lseek(STDOUT_FILENO, 0, SEEK_SET) != 0) _exit(1);
        me.running->begin(test);
        testing::GTEST_FLAG(filter) = tests[test];
        const bool good = RUN_ALL_TESTS() == 0 && testing::UnitTest::GetInstance()->test_to_run_count() == 1;
        std::fflush(stdout);
        if (!good) _exit(1);
        ++shared.passed;
    }
    if (hasLeaks())
        for (int test : done) {
            me.running->begin(test);
            if (!passesAlone(tests[test])) --shared.passed, _exit(1);
        }
    me.running->test = kNone;
    _exit(0);
}

void print(std::FILE* output) {
    std::rewind(output);
    char part[4096];
    for (size_t count; (count = std::fread(part, 1, sizeof part, output)) > 0;) std::fwrite(part, 1, count, stdout);
}

int runInParallel() {
    const std::vector<std::string> tests = allTests();
    Shared& shared = *share<Shared>();
    std::vector<std::string> failed;
    std::vector<Worker> workers(std::max(1u, std::thread::hardware_concurrency()));
    const auto start = [&](Worker& worker) {
        worker.running->test = kNone;
        std::fflush(nullptr);
        worker.process = fork();
        if (worker.process < 0) std::perror("no process for the tests"), std::exit(1);
        if (worker.process == 0) work(worker, shared, tests);
    };
    for (Worker& worker : workers) worker.running = share<Worker::Running>(), start(worker);

    for (size_t busy = workers.size(); busy > 0; std::this_thread::sleep_for(std::chrono::milliseconds(5)))
        for (Worker& worker : workers) {
            if (!worker.process) continue;
            const int test = worker.running->test;
            const bool hangs = test != kNone &&
                (now() - worker.running->since > kLongest || ownTimeOf(worker.process) - worker.running->ownSince > kPatience);
            if (hangs) kill(worker.process, SIGKILL);
            int status = 0;
            if (waitpid(worker.process, &status, hangs ? 0 : WNOHANG) == 0) continue;
            worker.process = 0;
            if (const int last = worker.running->test; last != kNone) {
                print(worker.output);
                failed.push_back(tests[last] +
                    (hangs                        ? " (hangs)"
                            : WIFSIGNALED(status) ? std::string(" (") + strsignal(WTERMSIG(status)) + ")"
                                                  : ""));
                std::printf("FAILED: %s\n\n", failed.back().c_str());
                start(worker);
            } else {
                --busy;
            }
        }
    for (const std::string& name : failed) std::printf("FAILED: %s\n", name.c_str());
    std::printf("%d passed, %zu failed\n", shared.passed.load(), failed.size());
    return failed.empty() && shared.passed == static_cast<int>(tests.size()) ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    return count > 1 && std::string_view(words[1]) == "--parallel" ? runInParallel() : RUN_ALL_TESTS();
}
