// Stories of root and of an ordinary account keep their pictures in the same folders.
process.umask(0)
